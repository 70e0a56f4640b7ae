/** Texts that lie encrypted, with their key in the key ring of the system where there is one. */
export interface HostSecrets {
  readAll(): Promise<Readonly<Record<string, string>>>;
  read(key: string): Promise<string | undefined>;
  /**
   * Stores new values, all or none; null removes one. Given values that are expected it does so only
   * where those still hold, and answers whether they did.
   */
  change(
    values: Readonly<Record<string, string | null>>,
    expected?: Readonly<Record<string, string>>,
  ): Promise<boolean>;
  /** Whether those before could not be read. Answers so once, to whoever tells people. */
  takeDamage(): Promise<boolean>;
}
