/*
 * Lays the app's side navigation over the running picture and resolves with the path to go to. The
 * rail is first drawn collapsed, then expanded and focused a frame later. Choosing another
 * destination or the profile closes it with a path; the right arrow or the destination already
 * selected closes it with none. The avatar is read through the host and falls back to a letter.
 */
import { type KeyboardEvent, useEffect, useState } from 'react';
import { hostProvider } from '../../../core/environment/host_provider.ts';
import { adaptDialogForSurface } from '../../../orvy_design/dialogs/show_dialog.tsx';
import { shellDestinations } from '../../../orvy_design/shells/shell_destinations.ts';
import { TvSideNav } from '../../../orvy_design/shells/tv/tv_side_nav.tsx';
import { useAfterNextFrame } from '../../../platform/frames/use_after_next_frame.ts';
import { instantKind } from '../../../platform/navigator/page.ts';
import type { Layers } from '../../../platform/navigator/router.ts';
import { useProvider } from '../../../platform/providers/react.tsx';
import { useTvFocusScopeData } from '../../../tv_focus/scope/use_tv_focus_scope_data.ts';
import { TvFocusable } from '../../../tv_focus/tv_focusable.tsx';
import type { AppRail } from '../session/app_rail.ts';
import styles from './rail_layer.module.css';
import { useAnswer } from './use_answer.ts';

/** Shows the app's own rail over a channel. Ends with the page that was chosen, if another was. */
export function showRail(layers: Layers, rail: AppRail): Promise<string | undefined> {
  // The layer itself appears without a transition, since the rail brings its own opening through
  // `isExpanded`.
  return layers.showLayer<string>(
    (close) => adaptDialogForSurface(<RailLayer rail={rail} close={close} />),
    { kind: instantKind, placeItems: 'stretch' },
  );
}

interface RailLayerProps {
  readonly rail: AppRail;
  readonly close: (path?: string) => void;
}

function RailLayer({ rail, close }: RailLayerProps) {
  const { destinations, profile } = rail;
  const [isExpanded, setIsExpanded] = useState(false);
  const { registry } = useTvFocusScopeData();
  const later = useAfterNextFrame();
  // Expanding in the very first render would leave no collapsed state to open from. Waiting a
  // frame also gives the rail's entries time to mount before the best one is looked up and
  // focused.
  useEffect(() => {
    later(() => {
      setIsExpanded(true);
      registry?.bestNode('tv-rail')?.focus();
    });
  }, [later, registry]);
  // Key presses bubble up from whichever entry has the focus, so one handler on the layer is
  // enough. The picture lies to the right of the rail, and that key leads back to it.
  const closeToTheRight = ({ key }: KeyboardEvent): void => {
    if (key === 'ArrowRight') close();
  };
  return (
    <div className={styles.layer} onKeyDown={closeToTheRight}>
      <TvSideNav
        isExpanded={isExpanded}
        destinations={destinations.map(({ label, path, isSelected }) => ({
          label,
          isSelected,
          icon: shellDestinations.find((own) => own.path === path)?.icon ?? '',
          // The selected destination is the page the user is on already, so it counts as no choice
          // and the playback goes on.
          onSelect: () => close(isSelected ? undefined : path),
        }))}
        profileElement={
          profile && (
            <TvFocusable
              region="tv-rail"
              label="rail:profile"
              spokenName={profile.name}
              borderRadius={22}
              onSelect={() => close(profile.path)}
            >
              <div className={styles.profile}>
                <Avatar path={profile.avatarPath} name={profile.name ?? ''} />
              </div>
            </TvFocusable>
          )
        }
        profileName={profile?.name}
      />
    </div>
  );
}

/** A picture file of this device, which the page can't open by its path. */
function Avatar({ path, name }: { path: string | undefined; name: string }) {
  const { files } = useProvider(hostProvider);
  // Without a path the question is answered with undefined and no file is read. The letter shows
  // then, and also while the file is being read or when reading fails.
  const picture = useAnswer(path, async () => path && pictureAddress(await files.read(path)));
  if (!picture) return <span className={styles.letter}>{name.slice(0, 1).toUpperCase()}</span>;
  return <img src={picture} alt="" className={styles.picture} />;
}

/**
 * `btoa` takes a string in which each character stands for one byte, so the bytes are turned into
 * characters one by one. The bytes 72 and 105 become "Hi" and then "SGk=". Passing the whole array
 * to one `fromCharCode` call could exceed the limit on arguments with a large picture.
 */
function pictureAddress(png: Uint8Array): string {
  const letters = Array.from(png, (byte) => String.fromCharCode(byte));
  return `data:image/png;base64,${btoa(letters.join(''))}`;
}
