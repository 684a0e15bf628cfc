/** Runs `read` with the core library's own texts untranslated: agents get them in English. */
export function inEnglish<Result>(read: () => Result): Result {
  const { getTranslation } = vn;
  vn.getTranslation = (text) => text;
  try {
    return read();
  } finally {
    vn.getTranslation = getTranslation;
  }
}
