/** Texts that lie encrypted, with their key in the key ring of the system where there is one. */
export interface HostSecrets {
  readAll(): Promise<Readonly<Record<string, string>>>;
  read(key: string): Promise<string | undefined>;
  write(key: string, value: string): Promise<void>;
  remove(key: string): Promise<void>;
}
