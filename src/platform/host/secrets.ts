/** Texts that lie encrypted, or in the key ring of the system. */
export interface HostSecrets {
  readAll(): Promise<Readonly<Record<string, string>>>;
  read(key: string): Promise<string | undefined>;
  write(key: string, value: string): Promise<void>;
  remove(key: string): Promise<void>;
}
