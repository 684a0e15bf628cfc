/*
 * Picks from a parsed manifest the one installer that fits the running program. The signature
 * comes first, so that no field is used before it is verified; then follow the version, the system
 * and the digest. Null means that there is nothing to offer, while a bad signature or a missing
 * digest throws, and the caller treats the two differently.
 */
import { createPublicKey, verify } from 'node:crypto';

export interface ReleaseManifest {
  release: { version: string; files: Record<string, string> };
  /** Signs the compact JSON string of `release`. */
  signature: string;
}

export interface Release {
  version: string;
  filename: string;
  sha256: string;
}

/** The release that a signed manifest offers to this app on this computer, or null when it is no newer. */
export function resolveRelease(
  manifest: ReleaseManifest,
  current: string,
  platform: string,
  arch: string,
  publicKey: string,
): Release | null {
  if (!isSigned(manifest, publicKey)) throw new Error('Invalid release signature.');

  const { version, files } = manifest.release;
  if (!isNewer(version, current)) return null;
  const target = installerTarget(platform, arch);
  if (!target) return null;

  // `isNewer` has let only digits and dots through as the version, so the name can't lead to
  // another folder.
  const filename = `Kelvaro-${version}-${target}`;
  const sha256 = files?.[filename];
  if (typeof sha256 !== 'string' || !/^[0-9a-f]{64}$/.test(sha256)) throw new Error('Missing build.');
  return { version, filename, sha256 };
}

function isSigned({ release, signature }: Partial<ReleaseManifest>, publicKey: string): boolean {
  if (!release || typeof signature !== 'string') return false;
  const key = createPublicKey({ key: Buffer.from(publicKey, 'base64'), format: 'der', type: 'spki' });
  // Ed25519 takes no separate digest algorithm, hence null. Whitespace in the manifest doesn't
  // matter, but the order of the keys does, as it shapes the serialized text.
  return verify(null, Buffer.from(JSON.stringify(release)), key, Buffer.from(signature, 'base64'));
}

function isNewer(version: string, current: string): boolean {
  const numbers = readVersion(version);
  const currentNumbers = readVersion(current);
  if (!numbers || !currentNumbers) return false;
  // The first part that differs decides: 0.10.0 and 0.9.9 differ at index 1, and 10 > 9. Equal
  // versions give -1 and aren't newer.
  const differing = numbers.findIndex((number, index) => number !== currentNumbers[index]);
  return differing >= 0 && numbers[differing]! > currentNumbers[differing]!;
}

const readVersion = (text: unknown) =>
  typeof text === 'string' && /^\d{1,6}(\.\d{1,6}){2}$/.test(text) ? text.split('.').map(Number) : null;

function installerTarget(platform: string, arch: string): string | null {
  if (platform === 'win32' && arch === 'x64') return 'win-x64-setup.exe';
  if (platform === 'darwin' && (arch === 'arm64' || arch === 'x64')) return `mac-${arch}.dmg`;
  return null;
}
