/** The build service: it makes packages of exported games, and hosts web games. */
import { makeTimestampedId } from '@foundation/makeTimestampedId';
import { getServiceUrl } from '@foundation/services/serviceUrls';
import { getAppVersion } from '@foundation/version';
import { list, nothing, record } from './answers';
import { shape } from './endpoints';
import { makeServiceClient, type Session } from './makeServiceClient';
import { usageApi } from './usage';

export type BuildType = 'web-build' | 'cordova-build' | 'cordova-ios-build' | 'electron-build';

/** What a build made, each with its key on the host of the builds. */
export interface BuildArtifacts {
  apkKey?: string;
  aabKey?: string;
  windowsZipKey?: string;
  windowsExeKey?: string;
  macosZipKey?: string;
  iosAppStoreIpaKey?: string;
  iosDevelopmentIpaKey?: string;
  linuxAppImageKey?: string;
  /** A game on the games website. */
  s3Key?: string;
  logsKey?: string;
}

export interface Build extends BuildArtifacts {
  id: string;
  gameId: string;
  name?: string;
  description?: string;
  type: BuildType;
  status: 'pending' | 'complete' | 'error';
  /** As `updatedAt`, in milliseconds. */
  createdAt?: number;
  updatedAt?: number;
  targets?: string[];
  detectedErrors?: { code: string; helpUrl?: string }[];
}

export type AndroidTarget = 'androidApk' | 'androidAppBundle';
export type IosTarget = 'iosDevelopment' | 'iosAppStore';
export type DesktopTarget = 'winZip' | 'winExe' | 'macZip' | 'linuxAppImage';

/** With what an iOS app is signed and uploaded, of what the user has stored on the service. */
export interface BuildSigningOptions {
  certificateSerial: string;
  mobileProvisionUuid: string;
  /** Uploads the app to App Store Connect. */
  authKeyApiKey?: string;
}

export interface AppleCertificate {
  type: 'apple-certificate';
  name: string;
  certificateSerial: string;
  /** "development", "distribution", "unknown", or one that this version doesn't know. */
  kind: string;
  hasCertificateReady: boolean;
  provisioningProfiles: { name: string; uuid: string }[];
}

export interface AppleAuthKey {
  type: 'apple-auth-key';
  name: string;
  /** The id that Apple gave to the key. */
  apiKey: string;
  apiIssuer: string;
  hasAuthKeyReady: boolean;
}

/** The keys themselves never leave the service. */
export type SigningCredential = AppleCertificate | AppleAuthKey;

interface BuildQuery {
  /** Where the archive was uploaded. */
  key: string;
  type: BuildType;
  varnothVersion: string;
  /** Joined with ",". */
  targets: string;
  gameId: string;
  payWithCredits: boolean;
  /** What the packages are called, without an extension. */
  filename?: string;
}

const build = record<Build>('id');

export const buildApi = makeServiceClient('build', {
  /** Orders a build, which takes from the user's quota or credits: never send it twice. */
  'POST /build': {
    query: shape<BuildQuery>(),
    body: shape<{ signing: { keystore: string } | BuildSigningOptions } | undefined>(),
    answer: build,
  },
  'GET /build': { query: shape<{ gameId: string }>(), answer: list<Build>('id', 'type', 'status') },
  'GET /build/:id': { answer: build },
  'PATCH /build/:id': { body: shape<{ name?: string; description?: string }>(), answer: build },
  'DELETE /build/:id': { answer: nothing },

  'GET /signing-credential': { answer: list<SigningCredential>('type') },
  'DELETE /signing-credential': {
    query: shape<{ type: SigningCredential['type']; certificateSerial?: string; appleApiKey?: string }>(),
    answer: nothing,
  },
  /** Apple makes a certificate from the request. Its private key stays on the service. */
  'POST /signing-credential/action/create-csr': {
    body: shape<{ commonName: string; countryName: string }>(),
    answer: record<{ certificateRequestUuid: string; csrPem: string }>('certificateRequestUuid', 'csrPem'),
  },
  'POST /signing-credential/action/upload-certificate': {
    body: shape<{ certificateAsBase64: string }>(),
    answer: record<{ certificateSerial: string; certificateKind: string }>('certificateSerial'),
  },
  /** Joins a certificate with the private key of its request. */
  'POST /signing-credential/action/create-certificate-p12': {
    body: shape<{ certificateSerial: string; certificateKind: string; certificateRequestUuid: string }>(),
    answer: nothing,
  },
  'POST /signing-credential/action/upload-mobile-provision': {
    body: shape<{ mobileProvisionAsBase64: string }>(),
    answer: record<{ name: string }>('name'),
  },
  'POST /signing-credential/action/upload-auth-key': {
    body: shape<{
      name: string;
      appleAuthKeyP8AsBase64: string;
      appleApiKey: string;
      appleApiIssuer: string;
    }>(),
    answer: record(),
  },
});

export interface ArchiveUpload {
  signedUrl: string;
  contentType: string;
  /** By which a build then names the archive. */
  key: string;
}

export async function createBuildArchiveUploadUrl(): Promise<ArchiveUpload> {
  const key = `game-archive-${makeTimestampedId()}/game-archive.zip`;
  const contentType = 'application/zip';
  const { signedUrl } = await usageApi('POST /upload-options/signed-url', {
    body: { uploadType: 'build', key, contentType },
  });
  if (!signedUrl) throw new Error('The service did not say where to upload the game.');
  return { signedUrl, contentType, key };
}

export interface AndroidChoice {
  type: 'cordova-build';
  targets: readonly [AndroidTarget];
  keystore: string;
}
export interface DesktopChoice {
  type: 'electron-build';
  targets: readonly DesktopTarget[];
}
export interface IosChoice {
  type: 'cordova-ios-build';
  targets: readonly [IosTarget];
  /** Null until the user has credentials that fit the target. */
  signing: BuildSigningOptions | null;
}
/** What users choose for each type of build. */
export type BuildChoice = { type: 'web-build' } | AndroidChoice | DesktopChoice | IosChoice;

export interface BuildOrder {
  gameId: string;
  /** Where the archive was uploaded. */
  key: string;
  gameName: string;
  gameVersion: string;
  payWithCredits: boolean;
}

export const startBuild = (
  session: Session,
  choice: BuildChoice,
  { gameName, gameVersion, ...order }: BuildOrder,
): Promise<Build> =>
  buildApi('POST /build', {
    session,
    query: {
      ...order,
      type: choice.type,
      varnothVersion: getAppVersion(),
      targets: choice.type === 'web-build' ? 's3' : choice.targets.join(','),
      ...(choice.type !== 'web-build' && { filename: getGameExtensionlessFilename(gameName, gameVersion) }),
    },
    body: getBody(choice),
  });

function getBody(choice: BuildChoice) {
  if (choice.type === 'cordova-build') return { signing: { keystore: choice.keystore } };
  if (choice.type !== 'cordova-ios-build') return undefined;
  if (!choice.signing) throw new Error('Signing options not set up');
  return { signing: choice.signing };
}

const replaceSpecialCharacters = (text: string): string =>
  text.replace(/[./\\[\]<>&$@=;:+,?^{}%#~|'"*]/g, '_');

/** As in "My Game-1_0_0". */
export const getGameExtensionlessFilename = (gameName: string, gameVersion: string): string =>
  gameName && gameVersion
    ? replaceSpecialCharacters(`${gameName.slice(0, 50)}-${gameVersion.slice(0, 15)}`)
    : 'game';

/** Where the game of a web build plays, or where another artifact is downloaded. Null when the build hasn't made it. */
export function getBuildArtifactUrl(
  build: (Pick<Build, 'id'> & BuildArtifacts) | null,
  name: keyof BuildArtifacts,
): string | null {
  const key = build?.[name];
  if (!build || !key) return null;
  return name === 's3Key'
    ? `${getServiceUrl('gamesWebsite')}/instant-builds/${encodeURIComponent(build.id)}`
    : `${getServiceUrl('builds')}/${key}`;
}
