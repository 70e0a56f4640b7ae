export type WindowEvent =
  | 'focus'
  | 'blur'
  | 'maximize'
  | 'unmaximize'
  | 'minimize'
  | 'restore'
  | 'enterFullScreen'
  | 'leaveFullScreen'
  | 'close';

/** Whether the app is in front, seen, or about to end. */
export type LifecycleState = 'resumed' | 'inactive' | 'hidden' | 'paused' | 'detached';

/** The app's window; does nothing where the host shows none. */
export interface HostWindow {
  focus(): Promise<void>;
  maximize(): Promise<void>;
  restore(): Promise<void>;
  minimize(): Promise<void>;
  isMaximized(): Promise<boolean>;
  setFullScreen(on: boolean): Promise<void>;
  isFullScreen(): Promise<boolean>;
  /** Keeps the screen on until it is told otherwise. */
  keepScreenOn(on: boolean): Promise<void>;
  /** Ends the app. */
  close(): Promise<void>;
}
