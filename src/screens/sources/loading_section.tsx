import { useTexts } from '../../core/texts/use_texts.ts';
import { OutlinedButton } from '../../orvy_design/controls/button.tsx';
import { BrandLoader } from '../../orvy_design/progress/brand_loader.tsx';
import { useRouter } from '../../platform/navigator/use_page.ts';
import styles from './loading_section.module.css';

/** A loader that says what people wait for, and a way on for those who don't want to. */
export function LoadingSection({ title, message }: { title: string; message?: string }) {
  const { sourcePages: words } = useTexts();
  const router = useRouter();
  return (
    <section className={styles.loading}>
      <BrandLoader size="xl" />
      <div role="status">
        <h2>{title}</h2>
        {message && <p>{message}</p>}
      </div>
      <OutlinedButton onPressed={() => router.go('/settings/sources')}>
        {words.toSources}
      </OutlinedButton>
    </section>
  );
}
