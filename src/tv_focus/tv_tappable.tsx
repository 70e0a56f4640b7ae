import { TapArea } from './tap_area.tsx';
import type { TapAreaProps } from './tap_area.tsx';
import { TvFocusable } from './tv_focusable.tsx';
import type { TvFocusableProps } from './tv_focusable.tsx';
import { useIsTvLayout } from './tv_layout.ts';

interface TvTappableProps
  extends
    TapAreaProps,
    Pick<TvFocusableProps, 'isEntryPoint' | 'priority' | 'outerInset' | 'onFocusChange'> {}

/** An element of a page to press, with a remote as well as with a finger. */
export function TvTappable({ onTap, outerInset, ...props }: TvTappableProps) {
  if (useIsTvLayout()) {
    return <TvFocusable {...props} region="tv-page" outerInset={outerInset} onSelect={onTap} />;
  }
  return (
    <div style={{ padding: outerInset }}>
      <TapArea {...props} onTap={onTap} />
    </div>
  );
}
