export interface ReleaseSource {
  /** The base URL of the manifest and the installers; ends in "/downloads/". */
  baseUrl: string;
  /** The Ed25519 key that manifests are checked with: its DER-encoded SubjectPublicKeyInfo, in Base64. */
  publicKey: string;
}

/** Set by the publisher of releases. While it is empty, the app doesn't check for any. */
export const releaseSource: ReleaseSource = { baseUrl: '', publicKey: '' };
