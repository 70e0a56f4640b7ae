/*
 * Draws one line with an icon and a text about the source, which the play button shows on phones.
 * The caller supplies the text and the count; the line becomes a TapArea with a count and a
 * chevron when there is something to choose, and stays plain text otherwise.
 */
import chevronIcon from '@material-symbols/svg-400/rounded/chevron_right.svg';
import searchIcon from '@material-symbols/svg-400/rounded/search.svg';
import sourceIcon from '@material-symbols/svg-400/rounded/video_library.svg';
import { useTexts } from '../../../core/texts/use_texts.ts';
import { Icon } from '../../../orvy_design/icons/icon.tsx';
import { radii } from '../../../orvy_design/theme/app_theme.ts';
import { TapArea } from '../../../tv_focus/tap_area.tsx';
import styles from './play_button.module.css';

interface SourceStatusLineProps {
  readonly text: string;
  readonly isSearching: boolean;
  /** How many streams there are to choose from. */
  readonly count: number;
  readonly onTap: () => void;
}

/** Tells a phone's user which source will play. */
export function SourceStatusLine({ text, isSearching, count, onTap }: SourceStatusLineProps) {
  const { play } = useTexts();
  // One stream leaves no choice, and while searching the count may still change. With three
  // streams and no search the line shows the count and can be tapped.
  const hasChoice = !isSearching && count > 1;
  const line = (
    <div className={styles.source}>
      <Icon image={isSearching ? searchIcon : sourceIcon} size={16} />
      <span className={styles.sourceText}>{text}</span>
      {hasChoice && (
        <>
          <span className={styles.count}>{play.sourceCount(count)}</span>
          <Icon image={chevronIcon} size={18} />
        </>
      )}
    </div>
  );
  return hasChoice ? (
    <TapArea borderRadius={radii.input} label="detail:sources" onTap={onTap}>
      {line}
    </TapArea>
  ) : (
    line
  );
}
