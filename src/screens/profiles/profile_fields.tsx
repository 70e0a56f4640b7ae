/*
 * Lets someone edit the name and pick the picture of a profile draft. It keeps no state itself:
 * typing and tapping call the setters of the draft, and the new values come back with the next
 * render. The pictures form a radio group in which each one is drawn by `ProfileAvatar` with its
 * own key.
 */
import { AVATAR_KEYS, shownAvatarKey } from '../../account/profiles/profile_avatars.ts';
import { useTexts } from '../../core/texts/use_texts.ts';
import { OrvyTextField } from '../../orvy_design/text_field/orvy_text_field.tsx';
import { useIsTvLayout } from '../../tv_focus/tv_layout.ts';
import { TvTappable } from '../../tv_focus/tv_tappable.tsx';
import { ProfileAvatar } from './profile_avatar.tsx';
import type { ProfileDraft } from './profile_draft.ts';
import styles from './profile_fields.module.css';

/**
 * Serves as the corner radius of the tappable too; being more than half of the width, it makes
 * that shape round.
 */
const AVATAR_SIZE = 38;

interface ProfileFieldsProps {
  readonly draft: ProfileDraft;
  readonly nameError?: string | undefined;
  readonly onSubmitted: () => void;
}

/** The name and the picture of a profile. */
export function ProfileFields({ draft, nameError, onSubmitted }: ProfileFieldsProps) {
  const { profiles: texts } = useTexts();
  const isTv = useIsTvLayout();
  // Compares the key that is really drawn, not the raw one of the draft, so the mark sits on the
  // picture that `ProfileAvatar` shows elsewhere.
  const chosenKey = shownAvatarKey(draft);
  // Pictures are announced by number, counted from one: the entry at index 0 is spoken as number
  // 1.
  return (
    <>
      <OrvyTextField
        fieldKey="profile:name"
        label={texts.name}
        value={draft.name}
        onChanged={draft.setName}
        errorText={nameError}
        autoCapitalize="words"
        enterKeyHint="done"
        // The keyboard of a phone would hide the pictures from whoever came for one.
        autofocus={isTv || draft.name === ''}
        onSubmitted={onSubmitted}
      />
      <div role="radiogroup" aria-label={texts.avatar} className={styles.avatars}>
        {AVATAR_KEYS.map((avatarKey, index) => (
          <div key={avatarKey} className={styles.avatar} data-chosen={avatarKey === chosenKey}>
            <TvTappable
              role="radio"
              isChecked={avatarKey === chosenKey}
              label={`profile:${avatarKey}`}
              spokenName={texts.avatarNumber(index + 1)}
              borderRadius={AVATAR_SIZE}
              onTap={() => draft.setAvatarKey(avatarKey)}
            >
              <ProfileAvatar profile={{ name: draft.name, avatarKey }} size={AVATAR_SIZE} />
            </TvTappable>
          </div>
        ))}
      </div>
    </>
  );
}
