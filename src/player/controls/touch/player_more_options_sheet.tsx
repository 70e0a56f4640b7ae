/*
 * Opens a sheet with the rarer choices of the touch player and carries out the one that is made.
 * The rows do not act themselves: each closes the sheet with a function, and showMoreOptions calls
 * it once the sheet's promise has settled.
 */
import fitIcon from '@material-symbols/svg-400/rounded/aspect_ratio.svg';
import sourceIcon from '@material-symbols/svg-400/rounded/swap_horiz.svg';
import { DefaultVideoFit } from '../../../core/settings/setting_choices.ts';
import { lookupOrvyL10n, type OrvyL10n } from '../../../core/texts/orvy_l10n.ts';
import type { LayerProps } from '../../scaffold/layer_props.ts';
import styles from './player_sheet.module.css';
import { PlayerSheetRow, showPlayerSheet } from './player_sheet.tsx';

/** Offers what is needed less often: another source, and how the picture fills the screen. */
export async function showMoreOptions({ player, inputs }: LayerProps): Promise<void> {
  // Read straight from the player, since this is a plain async function and hooks such as
  // usePlayerView work only while a component renders.
  const { view, controls, sources } = player;
  const texts = lookupOrvyL10n(inputs.interfaceLanguage);
  // Both the player's view and the inputs must allow it; otherwise the sheet gets no handler and
  // leaves the row out.
  const canChangeSource = view.mayChangeSource && inputs.onTryAnotherSource !== undefined;
  const sheet = showPlayerSheet<() => void>(
    inputs.layers,
    texts.playerControls.moreOptions,
    (close) => (
      <PlayerMoreOptionsSheet
        texts={texts}
        videoFit={view.videoFit}
        onFitChosen={(fit) => close(() => player.setVideoFit(fit))}
        onChangeSource={canChangeSource ? () => close(() => sources.tryAnotherSource()) : undefined}
      />
    ),
  );
  // The promise of the sheet passes through keepControlsWhile. A sheet closed without a choice
  // gives undefined, and then nothing is called.
  const choice = await controls.keepControlsWhile(sheet);
  choice?.();
}

interface PlayerMoreOptionsSheetProps {
  readonly texts: OrvyL10n;
  readonly videoFit: DefaultVideoFit;
  readonly onFitChosen: (fit: DefaultVideoFit) => void;
  readonly onChangeSource?: (() => void) | undefined;
}

/**
 * Each fit is compared with the current one, so these rows always carry true or false and become
 * radios, while the row for the source has no such state.
 */
function PlayerMoreOptionsSheet(props: PlayerMoreOptionsSheetProps) {
  const { texts, videoFit, onFitChosen, onChangeSource } = props;
  return (
    <>
      {onChangeSource && (
        <PlayerSheetRow
          icon={sourceIcon}
          label={texts.player.changeSource}
          onTap={onChangeSource}
        />
      )}
      <h3 className={styles.section}>{texts.playerControls.displayMode}</h3>
      {DefaultVideoFit.values.map((fit) => (
        <PlayerSheetRow
          key={fit}
          icon={fitIcon}
          label={texts.playerControls[fit]}
          isSelected={fit === videoFit}
          onTap={() => onFitChosen(fit)}
        />
      ))}
    </>
  );
}
