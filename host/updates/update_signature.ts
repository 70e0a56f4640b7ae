/*
 * Reads the public keys for updates and checks a manifest with the key it names. A setting that
 * can't be read yields no keys at all, even if only one of them is bad; the host still runs, but
 * no manifest counts as signed.
 */
import { createPublicKey, type KeyObject, verify } from 'node:crypto';
import type { SignedManifest } from '../../src/platform/host/updates.ts';

export type UpdateKeys = ReadonlyMap<string, KeyObject>;

/** Reads a JSON object of key id to Ed25519 public key in base64url. */
export function readUpdateKeys(setting: string): UpdateKeys {
  if (setting === '') return new Map();
  try {
    const keys = Object.entries(JSON.parse(setting) as Record<string, string>);
    return new Map(
      keys.map(([id, x]) => {
        const key = { kty: 'OKP', crv: 'Ed25519', x };
        return [id, createPublicKey({ key, format: 'jwk' })];
      }),
    );
  } catch (error) {
    console.error('[OTA] No updates: ORVY_OTA_PUBLIC_KEYS names no keys that can be read.', error);
    return new Map();
  }
}

/**
 * The signature covers the exact text of the payload, so one added space breaks it. The algorithm
 * is null because Ed25519 brings its own hash.
 */
export function isSigned({ keyId, payload, signature }: SignedManifest, keys: UpdateKeys): boolean {
  const key = keys.get(keyId);
  return (
    key !== undefined &&
    verify(null, Buffer.from(payload, 'utf8'), key, Buffer.from(signature, 'base64url'))
  );
}
