/// <reference types="vite/client" />

/** The revision that the page was built from: 40 hexadecimal digits. */
declare const __GIT_HASH__: string;
