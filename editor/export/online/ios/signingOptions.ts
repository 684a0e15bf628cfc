/*
 * Decides with which certificate, provisioning profile and auth key an iOS build is signed. The
 * credentials are first narrowed to those that fit the target, and the other functions work on
 * that result. They change nothing in place: the same options come back when they are still valid,
 * and null when no profile is left to sign with.
 */
import type {
  AppleAuthKey,
  AppleCertificate,
  BuildSigningOptions,
  IosTarget,
  SigningCredential,
} from '@editor/services/build';

interface UsableCredentials {
  certificates: AppleCertificate[];
  authKeys: AppleAuthKey[];
}

/** Certificates of another kind than these may fit any target. */
const targetsByKind = new Map<string, IosTarget>([
  ['development', 'iosDevelopment'],
  ['distribution', 'iosAppStore'],
]);

export function filterSigningCredentialsForTarget(
  credentials: readonly SigningCredential[],
  target: IosTarget,
): UsableCredentials {
  // A kind that isn't in the map counts as the target itself and passes, while `distribution`
  // gives `iosAppStore` and fails for `iosDevelopment`. Auth keys are only of use for the App
  // Store.
  return {
    certificates: credentials
      .filter((credential) => credential.type === 'apple-certificate')
      .filter(({ kind }) => (targetsByKind.get(kind) ?? target) === target),
    authKeys:
      target === 'iosAppStore'
        ? credentials.filter((credential) => credential.type === 'apple-auth-key')
        : [],
  };
}

/** Signs with a provisioning profile, and the certificate that it belongs to. */
export function selectProvisioningProfile(
  options: BuildSigningOptions | null,
  { certificates }: UsableCredentials,
  uuid: string,
): BuildSigningOptions | null {
  const certificate = certificates.find(({ provisioningProfiles }) =>
    provisioningProfiles.some((profile) => profile.uuid === uuid),
  );
  if (!certificate) return options;
  // The spread carries a chosen auth key over to the new profile.
  return { ...options, certificateSerial: certificate.certificateSerial, mobileProvisionUuid: uuid };
}

/**
 * An undefined or empty key removes the property instead of leaving it there without a value.
 */
export function selectAuthKey(options: BuildSigningOptions, apiKey: string | undefined): BuildSigningOptions {
  const { authKeyApiKey: _, ...others } = options;
  return apiKey ? { ...others, authKeyApiKey: apiKey } : others;
}

/** Keeps what the user has chosen where it is still possible, and otherwise takes the first that is. */
export function getValidSigningOptions(
  options: BuildSigningOptions | null,
  usable: UsableCredentials,
): BuildSigningOptions | null {
  const { certificates, authKeys } = usable;
  // Serial and UUID have to match within one certificate: a profile that now belongs to another
  // one doesn't count.
  const isStillThere = certificates.some(
    ({ certificateSerial, provisioningProfiles }) =>
      certificateSerial === options?.certificateSerial &&
      provisioningProfiles.some(({ uuid }) => uuid === options.mobileProvisionUuid),
  );
  // Certificates without profiles add nothing here, so they are skipped.
  const [firstProfile] = certificates.flatMap(({ provisioningProfiles }) => provisioningProfiles);
  const signed = isStillThere
    ? options
    : firstProfile
      ? selectProvisioningProfile(options, usable, firstProfile.uuid)
      : null;
  if (!signed || authKeys.some(({ apiKey }) => apiKey === signed.authKeyApiKey)) return signed;
  // With `OLD` chosen and no usable key, the key is removed. With none chosen and `KEY` usable,
  // `KEY` is taken.
  return signed.authKeyApiKey || authKeys[0] ? selectAuthKey(signed, authKeys[0]?.apiKey) : signed;
}
