/// <reference types="vite/client" />

interface ImportMetaEnv {
  /** The revision that the page was built from: 40 hexadecimal digits. */
  readonly GIT_HASH?: string;
}
