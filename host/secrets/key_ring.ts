import { text } from 'node:stream/consumers';
import { Entry } from '@napi-rs/keyring';

// A program of its own: keeps the key it reads, or prints the one that is asked for.
// Without a fixed store, Linux may choose one that a restart empties.
const [action, id = ''] = process.argv.slice(2);
const entry = new Entry('Orvy', id, { linux: { store: 'secret-service' } });

if (action === 'keep') {
  const key = await text(process.stdin);
  entry.setPassword(key);
  if (entry.getPassword() !== key) throw new Error('The key ring does not keep what it is given');
} else {
  process.stdout.write(entry.getPassword() ?? '');
}
