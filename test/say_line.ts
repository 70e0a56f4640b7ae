/** Waits until the test has room for the line: what still waits here is lost with a kill. */
export async function sayLine(line: number): Promise<void> {
  await new Promise((resolve) => process.stdout.write(`${line}\n`, resolve));
}
