/** Whole numbers, texts and booleans; JSON documents are stored as texts. */
export type PreferenceValue = string | number | boolean;

/** Preferences of the app. A finished write survives a crash of any process. */
export interface HostPreferences {
  readAll(): Promise<Readonly<Record<string, PreferenceValue>>>;
  write(key: string, value: PreferenceValue): Promise<void>;
  remove(key: string): Promise<void>;
  /** Whether some of them could not be read. Answers so once, to whoever tells people. */
  takeDamage(): Promise<boolean>;
}
