import styles from './channel_name.module.css';

/** On up to two lines: names of versions, of matches and of sister channels differ at their end. */
export function ChannelName({
  name,
  className = '',
}: {
  name: string;
  className?: string | undefined;
}) {
  return <span className={`${styles.name} ${className}`}>{name}</span>;
}
