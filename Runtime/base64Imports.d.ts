/** See `scripts/build/base64Imports.mjs`. */
declare module '*?base64' {
  const text: string;
  export default text;
}
