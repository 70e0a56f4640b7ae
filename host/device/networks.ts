import { type NetworkInterfaceInfo, networkInterfaces } from 'node:os';
import type { NetworkKind } from '../../src/platform/host/device.ts';

const LOOK_EVERY_MS = 3000;

type Interfaces = NodeJS.Dict<NetworkInterfaceInfo[]>;

/** How the usual names of interfaces begin, on Linux, macOS and Windows. */
const KINDS: readonly (readonly [RegExp, NetworkKind | undefined])[] = [
  // Bridges of containers and virtual machines and links to neighbours lead nowhere.
  [
    /^(docker|podman|cni|lx[cd]br|incusbr|veth|virbr|br-|vmnet|vboxnet|bridge|awdl|llw|vethernet)/i,
    undefined,
  ],
  [/^(wl|wi-?fi|wlan)/i, 'wifi'],
  [/^(tun|tap|wg|ppp|utun|ipsec|zt|tailscale)/i, 'vpn'],
  [/^(wwan|rmnet|wwp|cellular|mobile)/i, 'mobile'],
  [/^(en|eth|lan)/i, 'ethernet'],
];

/** The kinds of network that are up, each once; "none" alone when there is none. */
export function readNetworks(interfaces: Interfaces = networkInterfaces()): NetworkKind[] {
  const kinds = Object.entries(interfaces)
    .filter(([, addresses = []]) => addresses.some(leadsOut))
    .map(([name]) => kindOf(name))
    .filter((kind) => kind !== undefined);
  return kinds.length === 0 ? ['none'] : [...new Set(kinds)].toSorted();
}

/** The system tells Node nothing about changes, so this looks; the answer ends it. */
export function watchNetworks(
  listener: (networks: NetworkKind[]) => void,
  read: () => NetworkKind[] = readNetworks,
): () => void {
  let before = read().join();
  const timer = setInterval(() => {
    const networks = read();
    if (networks.join() === before) return;
    before = networks.join();
    listener(networks);
  }, LOOK_EVERY_MS);
  timer.unref();
  return () => clearInterval(timer);
}

function leadsOut({ internal, address }: NetworkInterfaceInfo): boolean {
  return !internal && !address.startsWith('fe80:') && !address.startsWith('169.254.');
}

function kindOf(name: string): NetworkKind | undefined {
  const known = KINDS.find(([pattern]) => pattern.test(name));
  return known ? known[1] : 'other';
}
