const CHECK_MS = 1000;

/** Ends this process when its parent has gone: who ends npm ends only the shell between it and us. */
export function endWithParent() {
  const parent = process.ppid;
  const check = setInterval(() => {
    if (process.ppid === parent) return;
    clearInterval(check);
    process.kill(process.pid, 'SIGTERM');
  }, CHECK_MS).unref();
}
