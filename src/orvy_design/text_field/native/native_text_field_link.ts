/*
 * Keeps the text of a controller and of a native field the same over a channel on which each
 * message names its field by an instance id. Texts set in the app go out through a listener on the
 * controller; typed ones come in through one handler, which finds the controller in a map shared
 * by all links.
 */
import type { ChannelEnd } from '../../../platform/channels/page_channel.ts';
import type { PlainData } from '../../../platform/host/plain_data.ts';
import { isJsonObject } from '../../../platform/json/json_object.ts';
import type { TvTextFieldController } from './tv_text_field_controller.ts';

/**
 * The keys are unknown because ids are looked up as they arrive in a message; one that doesn't
 * match finds nothing.
 */
const nativeTextFieldInstances = new Map<unknown, TvTextFieldController>();
let lastInstanceId = 0;

/** The app's end of one native text field. */
export class NativeTextFieldLink {
  readonly instanceId = ++lastInstanceId;

  constructor(
    private readonly channel: ChannelEnd,
    private readonly controller: TvTextFieldController,
  ) {}

  /** To be called once the native field is there. */
  attach(): () => void {
    const { controller } = this;
    nativeTextFieldInstances.set(this.instanceId, controller);
    const stopAnswering = this.channel.setHandler(takeNativeCall);
    // Text from the native side changes the controller too and so calls this listener; sending it
    // back would be an echo.
    const stopListening = controller.listen(() => {
      if (!controller.isApplyingNativeText) this.sendText();
    });
    // The listener hears only later changes, so a text that is already there is sent here.
    if (controller.text !== '') this.sendText();
    return () => {
      // This has to come before the size is checked, or the last field would never stop the
      // answering.
      nativeTextFieldInstances.delete(this.instanceId);
      // All fields share one handler.
      if (nativeTextFieldInstances.size === 0) stopAnswering();
      stopListening();
    };
  }

  requestFocus(): void {
    this.tell('requestFocus');
  }

  clearFocus(): void {
    this.tell('clearFocus');
  }

  moveCursor(direction: 'left' | 'right'): void {
    this.tell('moveCursor', { direction });
  }

  private sendText(): void {
    this.tell('setText', { text: this.controller.text });
  }

  private tell(method: string, details: Record<string, PlainData> = {}): void {
    this.channel.invoke(method, { instanceId: this.instanceId, ...details }).catch(() => {
      // A field that is gone has nothing to change.
    });
  }
}

/**
 * Unknown methods and malformed arguments are answered with null too, so the caller's promise
 * doesn't fail.
 */
function takeNativeCall(method: string, argument: PlainData): null {
  if (method !== 'onTextChanged' || !isJsonObject(argument)) return null;
  const { instanceId, text } = argument;
  nativeTextFieldInstances.get(instanceId)?.applyNativeText(typeof text === 'string' ? text : '');
  return null;
}
