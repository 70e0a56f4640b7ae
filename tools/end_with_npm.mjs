const CHECK_MS = 1000;

/**
 * Ends this process when the npm that started it is ended: that ends only the shell between them. Whoever
 * starts it without npm may close the shell, and it runs on. Windows never tells of another parent.
 */
export function endWithNpm() {
  if (process.env.npm_lifecycle_event === undefined || process.platform === 'win32') return;
  const parent = process.ppid;
  const check = setInterval(() => {
    if (process.ppid === parent) return;
    clearInterval(check);
    process.kill(process.pid, 'SIGTERM');
  }, CHECK_MS).unref();
}
