/*
 * Checks which signing options are left for a target, given the user's credentials and an earlier
 * choice. Each row runs through both functions in the order that the code needs: the credentials
 * are first filtered for the target, then the options are checked against what remains.
 */
import type { BuildSigningOptions, IosTarget, SigningCredential } from '@editor/services/build';
import { expect, it } from 'vitest';
import { filterSigningCredentialsForTarget, getValidSigningOptions } from './signingOptions';

/**
 * The serial follows from the kind, so that `sign` can name the same certificate by its kind
 * alone.
 */
const makeCertificate = (kind: string, ...uuids: string[]): SigningCredential => ({
  type: 'apple-certificate',
  name: kind,
  certificateSerial: `serial of ${kind}`,
  kind,
  hasCertificateReady: true,
  provisioningProfiles: uuids.map((uuid) => ({ name: uuid, uuid })),
});
/**
 * Without a key the property is absent, as `selectAuthKey` leaves it.
 */
const sign = (kind: string, mobileProvisionUuid: string, authKeyApiKey?: string): BuildSigningOptions => ({
  certificateSerial: `serial of ${kind}`,
  mobileProvisionUuid,
  ...(authKeyApiKey && { authKeyApiKey }),
});

const key: SigningCredential = {
  type: 'apple-auth-key',
  name: 'Key',
  apiKey: 'KEY',
  apiIssuer: '',
  hasAuthKeyReady: true,
};
/**
 * The order matters: the first fitting profile is taken, and the rows cut this list. `slice(1)`
 * loses the distribution certificate, `slice(0, 1)` keeps nothing else.
 */
const all = [
  makeCertificate('distribution', 'store', 'other store'),
  makeCertificate('development', 'device'),
  key,
];

// In "follows the target", the distribution certificate doesn't fit `iosDevelopment`, so `device`
// replaces `store`, and the key goes because that target takes none.
it.each<[string, SigningCredential[], IosTarget, BuildSigningOptions | null, BuildSigningOptions | null]>([
  ['takes what fits', all, 'iosAppStore', null, sign('distribution', 'store', 'KEY')],
  [
    'keeps a choice',
    all,
    'iosAppStore',
    sign('distribution', 'other store', 'KEY'),
    sign('distribution', 'other store', 'KEY'),
  ],
  [
    'follows the target',
    all,
    'iosDevelopment',
    sign('distribution', 'store', 'KEY'),
    sign('development', 'device'),
  ],
  ['leaves a removed certificate', all.slice(1), 'iosAppStore', sign('distribution', 'store', 'KEY'), null],
  [
    'needs no key',
    all.slice(0, 1),
    'iosAppStore',
    sign('distribution', 'store', 'OLD'),
    sign('distribution', 'store'),
  ],
  [
    'skips a certificate without profiles',
    [makeCertificate('distribution'), makeCertificate('unknown', 'any')],
    'iosDevelopment',
    null,
    sign('unknown', 'any'),
  ],
])('%s', (_, credentials, target, options, expected) =>
  expect(getValidSigningOptions(options, filterSigningCredentialsForTarget(credentials, target))).toEqual(
    expected,
  ),
);
