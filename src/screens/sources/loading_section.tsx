import { useState } from 'react';
import { clockProvider } from '../../core/environment/clock.ts';
import { useTexts } from '../../core/texts/use_texts.ts';
import { OutlinedButton } from '../../orvy_design/controls/button.tsx';
import { BrandLoader } from '../../orvy_design/progress/brand_loader.tsx';
import { useRouter } from '../../platform/navigator/use_page.ts';
import { useProvider } from '../../platform/providers/react.tsx';
import styles from './loading_section.module.css';

/** Who presses OK twice on the page before doesn't mean to leave this one. */
const DOUBLE_PRESS_MS = 800;

/** A loader that says what people wait for, and a way on for those who don't want to. */
export function LoadingSection({ title, message }: { title: string; message?: string }) {
  const { sourcePages: words } = useTexts();
  const router = useRouter();
  const clock = useProvider(clockProvider);
  const [shownAt] = useState(clock);
  const leave = () => {
    if (clock().getTime() - shownAt.getTime() > DOUBLE_PRESS_MS) router.go('/settings/sources');
  };
  return (
    <section className={styles.loading}>
      <BrandLoader size="xl" />
      <div role="status">
        <h2>{title}</h2>
        {message && <p>{message}</p>}
      </div>
      <OutlinedButton onPressed={leave}>{words.toSources}</OutlinedButton>
    </section>
  );
}
