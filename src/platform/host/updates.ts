/** What the backend tells of a version, as it was signed. */
export interface SignedManifest {
  readonly keyId: string;
  /** JSON, kept as it came: the signature fits this wording only. */
  readonly payload: string;
  /** Ed25519 over the payload in UTF-8, written in base64url. */
  readonly signature: string;
}

export interface HostUpdates {
  /** Whether this build knows who signs its updates. Others never ask for any. */
  hasKeys(): Promise<boolean>;
  isSigned(manifest: SignedManifest): Promise<boolean>;
  /**
   * Downloads the package of a newer build and has the system open it. Nothing is taken on trust: the
   * host itself checks signature, build, size and SHA-256. Tells from 0 to 1 how much has arrived.
   */
  install(manifest: SignedManifest, onReceived: (fraction: number) => void): Promise<void>;
}
