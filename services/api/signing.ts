/** What users have stored to sign iOS apps. No key is ever answered. */
import { createHash, randomUUID } from 'node:crypto';
import type {
  AppleAuthKey,
  AppleCertificate,
  BuildSigningOptions,
  buildApi,
  SigningCredential,
} from '@editor/services/build';
import { type Handlers, refuse } from '../handlers';
import type { State } from '../state';

export interface SigningState {
  /**
   * One list per user holds certificates and auth keys together, told apart by their type. It is
   * in order of upload, which adding a provisioning profile relies on.
   */
  signingCredentials: Map<string, SigningCredential[]>;
  /** The ids of certificate signing requests, with who made them. */
  certificateRequests: Map<string, string>;
}

export const seedSigning = (): SigningState => ({
  signingCredentials: new Map(),
  certificateRequests: new Map(),
});

/**
 * Stores the list even when it is new and empty. Callers push into what they get, and without this
 * the first credential of a user would be lost.
 */
const getCredentials = ({ signingCredentials }: State, userId: string): SigningCredential[] => {
  const credentials = signingCredentials.get(userId) ?? [];
  signingCredentials.set(userId, credentials);
  return credentials;
};

/**
 * The array is a copy but the certificates in it are the stored ones: changing one changes the
 * state, while pushing to the array would not.
 */
const getCertificates = (state: State, userId: string): AppleCertificate[] =>
  getCredentials(state, userId).filter((credential) => credential.type === 'apple-certificate');

/**
 * Accepts a build only if the user's certificate was made ready with a p12 and holds the chosen
 * profile. Without signing options no serial matches, so that is refused too.
 */
export function checkSigning(state: State, userId: string, signing: object = {}): void {
  const { certificateSerial: serial, mobileProvisionUuid } = signing as Partial<BuildSigningOptions>;
  const certificate = getCertificates(state, userId).find(
    ({ certificateSerial, hasCertificateReady }) => hasCertificateReady && certificateSerial === serial,
  );
  // Stays undefined when no certificate was found, which leads to the same refusal.
  const hasProfile = certificate?.provisioningProfiles.some(({ uuid }) => uuid === mobileProvisionUuid);
  if (!hasProfile) refuse(400, 'build-creation/invalid-signing');
}

/**
 * Latin-1 turns each byte into one character, so binary files can be searched for the text inside
 * them.
 */
const decode = (base64: string): string => Buffer.from(base64, 'base64').toString('latin1');

/**
 * The keys are looked for in the text of a certificate; the values are the kinds that get
 * answered.
 */
const kinds = { 'Apple Distribution': 'distribution', 'Apple Development': 'development' };

/** A value of the property list in a provisioning profile. */
const readProperty = (profile: string, name: string): string | undefined =>
  new RegExp(`<key>${name}</key>\\s*<string>([^<]*)</string>`).exec(profile)?.[1];

/**
 * Takes the signing routes out of the build API by their path, whatever the method, so the
 * handlers below must cover exactly those.
 */
type SigningRoute = Extract<keyof (typeof buildApi)['endpoints'], `${string} /signing-credential${string}`>;

export const signingHandlers: Pick<Handlers<typeof buildApi>, SigningRoute> = {
  'GET /signing-credential': ({ userId, state }) => getCredentials(state, userId),
  'DELETE /signing-credential'({ query, userId, state }) {
    // Certificates go by serial and auth keys by API key, so a query with just one of the two
    // leaves credentials of the other type alone.
    const isMeant = (credential: SigningCredential) =>
      credential.type === 'apple-certificate'
        ? credential.certificateSerial === query.certificateSerial
        : credential.apiKey === query.appleApiKey;
    state.signingCredentials.set(
      userId,
      getCredentials(state, userId).filter((credential) => !isMeant(credential)),
    );
  },
  'POST /signing-credential/action/create-csr'({ body, userId, state }) {
    const certificateRequestUuid = randomUUID();
    // Remembers who asked, because the p12 step accepts a request only from the same user.
    state.certificateRequests.set(certificateRequestUuid, userId);
    const content = Buffer.from(`CN=${body.commonName}, C=${body.countryName}`).toString('base64');
    return {
      certificateRequestUuid,
      csrPem: `-----BEGIN CERTIFICATE REQUEST-----\n${content}\n-----END CERTIFICATE REQUEST-----\n`,
    };
  },
  'POST /signing-credential/action/upload-certificate'({ body, userId, state }) {
    const content = decode(body.certificateAsBase64);
    // The first 32 of the 40 hex digits of a hash of the content. The same file gives the same
    // serial, which is how a repeated upload is noticed.
    const certificateSerial = createHash('sha1').update(content).digest('hex').toUpperCase().slice(0, 32);
    // A certificate with neither text in it is called "Certificate" and leaves kind undefined,
    // answered as "unknown".
    const [name, kind] = Object.entries(kinds).find(([name]) => content.includes(name)) ?? ['Certificate'];
    // Uploading a certificate again keeps the stored one, with its profiles and its readiness.
    if (!getCertificates(state, userId).some((other) => other.certificateSerial === certificateSerial))
      getCredentials(state, userId).push({
        type: 'apple-certificate',
        name,
        certificateSerial,
        kind: kind ?? 'unknown',
        hasCertificateReady: false,
        provisioningProfiles: [],
      });
    return { certificateSerial, certificateKind: kind ?? 'unknown' };
  },
  'POST /signing-credential/action/create-certificate-p12'({ body, userId, state }) {
    // An unknown request and one of another user get the same answer.
    if (state.certificateRequests.get(body.certificateRequestUuid) !== userId) refuse(404);
    const certificate =
      getCertificates(state, userId).find((other) => other.certificateSerial === body.certificateSerial) ??
      refuse(404);
    // This is the stored object, so checkSigning sees the change at once.
    certificate.hasCertificateReady = true;
  },
  'POST /signing-credential/action/upload-mobile-provision'({ body, userId, state }) {
    const profile = decode(body.mobileProvisionAsBase64);
    // Both values are read before anything is stored, so a profile that lacks one leaves no trace.
    // A certificate has to be uploaded first, or there is nothing for the profile to be attached
    // to.
    const name = readProperty(profile, 'Name') ?? refuse(400);
    const uuid = readProperty(profile, 'UUID') ?? refuse(400);
    // Real profiles hold their certificate: this one belongs to the latest.
    getCertificates(state, userId).at(-1)?.provisioningProfiles.push({ name, uuid });
    return { name };
  },
  'POST /signing-credential/action/upload-auth-key'({ body, userId, state }) {
    // The content of the key is not kept, just whether it had the words of a private key in it.
    const key: AppleAuthKey = {
      type: 'apple-auth-key',
      name: body.name || body.appleApiKey,
      apiKey: body.appleApiKey,
      apiIssuer: body.appleApiIssuer,
      hasAuthKeyReady: decode(body.appleAuthKeyP8AsBase64).includes('PRIVATE KEY'),
    };
    // Unlike certificates, a key uploaded twice is listed twice; deleting by its API key removes
    // both.
    getCredentials(state, userId).push(key);
    return {};
  },
};
