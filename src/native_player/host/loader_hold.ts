import { loaderFrameClock } from '../../orvy_design/brand/loader_frame_clock.ts';

/** Holds the app's loaders still while a native player goes on with the same picture. */
export class LoaderHold {
  private held: number | undefined;

  begin(frameTime: number): void {
    this.held = frameTime;
    loaderFrameClock.set(frameTime);
  }

  /** Somebody else may hold them by now. */
  end(): void {
    if (this.held !== undefined && loaderFrameClock.get() === this.held) {
      loaderFrameClock.set(undefined);
    }
    this.held = undefined;
  }
}
