/** Where the key of the secrets lies. */
export interface KeyPlace {
  /** None when there is no such key; fails when that can't be told now. */
  read(id: string): Promise<Buffer | undefined>;
  keep(id: string, key: Buffer): Promise<void>;
}
