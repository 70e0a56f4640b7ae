import { HostError } from '../../src/platform/host/errors.ts';
import type { HostErrorCode } from '../../src/platform/host/errors.ts';

interface Reason {
  readonly code: HostErrorCode;
  readonly text: string;
}

const missing: Reason = { code: 'FILE_MISSING', text: 'There is no such file' };
const full: Reason = { code: 'DISK_FULL', text: 'The disk is full' };
const locked: Reason = { code: 'FOLDER_NOT_WRITABLE', text: 'No right to use this file' };

const reasons: Readonly<Record<string, Reason>> = {
  ENOENT: missing,
  ENOTDIR: missing,
  ENOSPC: full,
  EDQUOT: full,
  EACCES: locked,
  EPERM: locked,
  EROFS: locked,
};

/** What the system said about a file, in the host's own terms where it has some. */
export function fileError(error: unknown, path: string): unknown {
  const reason = reasons[systemCode(error) ?? ''];
  return reason ? new HostError(reason.code, `${reason.text}: ${path}`, { cause: error }) : error;
}

/** Does something with a file and fails in the host's own terms. */
export async function explained<Result>(
  path: string,
  work: () => Promise<Result>,
): Promise<Result> {
  try {
    return await work();
  } catch (error) {
    throw fileError(error, path);
  }
}

/** The same, but answers nothing where there is no such file. */
export async function unlessMissing<Result>(
  path: string,
  work: () => Promise<Result>,
): Promise<Result | undefined> {
  try {
    return await work();
  } catch (error) {
    if (isMissing(error)) return undefined;
    throw fileError(error, path);
  }
}

export function isMissing(error: unknown): boolean {
  return reasons[systemCode(error) ?? ''] === missing;
}

function systemCode(error: unknown): string | undefined {
  return error instanceof Error && 'code' in error ? String(error.code) : undefined;
}
