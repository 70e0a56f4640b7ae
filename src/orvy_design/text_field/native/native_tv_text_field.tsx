/*
 * Shows the platform's text field inside a box and ties it to the app's controller through a link
 * that speaks over a channel. Focus that crosses the edge of the box and arrow keys that are let
 * go become calls on the link, while looks and obscureText go to the view as parameters.
 */
import { useEffect, useState, type FocusEvent, type KeyboardEvent } from 'react';
import { useProvider } from '../../../platform/providers/react.tsx';
import type { NativeTextFieldViewProps } from './native_text_field.ts';
import { NativeTextFieldLink } from './native_text_field_link.ts';
import { nativeTextFieldProvider } from './native_text_field_provider.ts';
import styles from './native_tv_text_field.module.css';
import type { TvTextFieldController } from './tv_text_field_controller.ts';

interface NativeTvTextFieldProps extends Omit<NativeTextFieldViewProps, 'parameters'> {
  readonly controller: TvTextFieldController;
  readonly obscureText: boolean;
}

/** Keeps a text field of the platform in step with the app. */
export function NativeTvTextField(props: NativeTvTextFieldProps) {
  const { controller, obscureText, ...others } = props;
  const { View, channel } = useProvider(nativeTextFieldProvider);
  // Built once per mount, so the effect and the view's parameters use the same link on every
  // render.
  const [link] = useState(() => new NativeTextFieldLink(channel, controller));
  useEffect(() => link.attach(), [link]);

  // React's focus events bubble, so moves between elements within the box arrive here too and must
  // not count as leaving. Without a relatedTarget the focus counts as crossing the edge.
  const staysInside = ({ currentTarget, relatedTarget }: FocusEvent) =>
    relatedTarget instanceof Node && currentTarget.contains(relatedTarget);
  const moveCursor = ({ key }: KeyboardEvent) => {
    if (key === 'ArrowLeft') link.moveCursor('left');
    if (key === 'ArrowRight') link.moveCursor('right');
  };
  return (
    <div
      className={styles.box}
      onFocus={(event) => !staysInside(event) && link.requestFocus()}
      onBlur={(event) => !staysInside(event) && link.clearFocus()}
      onKeyUp={moveCursor}
    >
      <View
        {...others}
        parameters={{
          instanceId: link.instanceId,
          hint: null,
          initialText: null,
          obscureText,
          maxLines: 1,
          backgroundColor: 0xff000000,
          textColor: 0xffffffff,
        }}
      />
    </div>
  );
}
