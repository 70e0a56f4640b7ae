import styles from './icon.module.css';

/** An icon takes the colour of the text around it: `import play from '@material-symbols/svg-400/rounded/play_arrow-fill.svg'`. */
export function Icon(props: { image: string; size?: number; className?: string }) {
  const { image, size = 24, className = '' } = props;
  return (
    <span
      aria-hidden
      className={`${styles.icon} ${className}`}
      style={{ width: size, height: size, maskImage: `url("${image}")` }}
    />
  );
}
