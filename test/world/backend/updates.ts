/*
 * Answers update checks with a signed manifest and serves the package that it points to. A
 * manifest starts from what the asking build says of itself, and the current offer is laid over
 * it, so without an offer nothing new is told. The offer is set directly or by opening /updates,
 * and spoil can alter the answer after signing.
 */
import { createHash, createPrivateKey, sign } from 'node:crypto';
import type { StandInServer } from '../stand_in_server.ts';
import { jsonAnswer } from './answers.ts';
import testKey from './update_key.json' with { type: 'json' };

/** What an app is built with that hears of updates from here. */
export const updateKeys = JSON.stringify({ [testKey.id]: testKey.jwk.x });

export interface Manifest {
  readonly platform: string;
  readonly distribution: string;
  readonly channel: string;
  readonly availability: string;
  readonly version: string;
  readonly build: number;
  readonly transport: string;
  readonly url: string;
  readonly size: number;
  readonly sha256: string;
  readonly notes: { readonly en: string; readonly fr: string };
}

export interface SignedAnswer {
  readonly key_id: string;
  readonly payload: string;
  readonly signature: string;
}

const CHECK = '/v1/updates/check';
export const PACKAGE = '/updates/orvy-2.0.0.deb';
/**
 * Twelve bytes repeated 20,000 times make 240,000 bytes, from which the manifest's size and hash
 * are taken.
 */
const CONTENT = Buffer.from('A new Orvy. '.repeat(20_000));

/** Tells of new versions, signed with the test key; at first there is none. */
export class BackendUpdates {
  /** What differs from the build that asks. */
  offer: Partial<Manifest> = {};
  /** Makes a signed answer wrong. */
  spoil: (answer: SignedAnswer) => object = (answer) => answer;

  constructor(private readonly server: StandInServer) {
    // Both spoil and offer are read at each request, so replacing them later takes effect at the
    // next check.
    server
      .serve(CHECK, ({ query }) => jsonAnswer(this.spoil(signed(this.manifestFor(query)))))
      .serve(PACKAGE, { body: CONTENT })
      // For whoever tries the app: /updates?optional or ?required.
      .serve('/updates', ({ query }) => {
        // The first key of the query is the availability: ?required gives required, and no query
        // gives none.
        const [availability = 'none'] = query.keys();
        // The order matters: the asked availability must replace the one in NEXT.
        this.offer = availability === 'none' ? {} : { ...NEXT, availability };
        return { body: `Offered: ${JSON.stringify(this.offer)}` };
      });
  }

  get checks(): number {
    return this.server.requestsTo(CHECK).length;
  }

  get downloads(): number {
    return this.server.requestsTo(PACKAGE).length;
  }

  /** One byte of it is another. */
  damagePackage(): () => void {
    // A copy, since CONTENT is also what gets served and hashed. The length stays the same, so the
    // size still fits the manifest and only the hash shows the damage.
    const body = Buffer.from(CONTENT);
    body[9] = 0;
    return this.server.disturb(PACKAGE, { answer: { body } });
  }

  private manifestFor(asked: URLSearchParams): Manifest {
    // With NEXT on offer, a build 1 that asks is told version 2.0.0 and build 2, but gets its own
    // platform, distribution and channel back.
    return {
      platform: asked.get('platform') ?? '',
      distribution: asked.get('distribution') ?? '',
      channel: asked.get('channel') ?? '',
      version: asked.get('version') ?? '',
      build: Number(asked.get('build')),
      availability: 'none',
      transport: 'manual_installer',
      url: this.server.origin + PACKAGE,
      size: CONTENT.length,
      sha256: createHash('sha256').update(CONTENT).digest('hex'),
      notes: {
        en: 'Channels start faster.\nThe guide shows a whole week.',
        fr: 'Les chaînes démarrent plus vite.\nLe guide montre une semaine entière.',
      },
      ...this.offer,
    };
  }
}

/** The version after the one that runs. */
export const NEXT = { availability: 'optional', version: '2.0.0', build: 2 } as const;

/**
 * The signature covers the exact bytes of the payload, which therefore travels as a string:
 * parsing and writing it again before verifying could change them. Node takes null as the
 * algorithm when the key type settles the digest.
 */
export function signed(manifest: Manifest): SignedAnswer {
  const payload = JSON.stringify(manifest);
  const key = createPrivateKey({ key: testKey.jwk, format: 'jwk' });
  const signature = sign(null, Buffer.from(payload), key).toString('base64url');
  return { key_id: testKey.id, payload, signature };
}
