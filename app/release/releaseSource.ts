export interface ReleaseSource {
  /** Where the manifest and the installers lie; ends in "/downloads/". */
  baseUrl: string;
  /** The Ed25519 key that manifests are checked with: its DER-encoded SubjectPublicKeyInfo, in Base64. */
  publicKey: string;
}

/** Filled in by whoever publishes releases. While it is empty, the program looks for none. */
export const releaseSource: ReleaseSource = { baseUrl: '', publicKey: '' };
