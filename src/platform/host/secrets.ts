/** Texts that lie encrypted, with their key in the key ring of the system where there is one. */
export interface HostSecrets {
  readAll(): Promise<Readonly<Record<string, string>>>;
  read(key: string): Promise<string | undefined>;
  /** Stores new values, all or none; null removes one. */
  change(values: Readonly<Record<string, string | null>>): Promise<void>;
}
