import type { I18n } from '@lingui/core';
import { ProductConfig } from '../ProductConfig';
import { hasService } from '../services/serviceUrls';

/** With its version, but not as a part of a word, a path, a URL or a file name. */
const engineName = /(?<![\w/.@-])Varnoth(?:\s+[45](?![\w.]))?(?![\w/-]|\.(?:io|js|txt)\b)/g;

/** Without the online services of the engine's maker, texts speak of the product where they name the engine. */
export const withProductName = (text: string): string =>
  hasService('user') || !text.includes('Varnoth')
    ? text
    : text.replace(engineName, ProductConfig.productName);

export function wrapTranslateFunction(i18n: I18n): I18n {
  const translate = i18n._.bind(i18n) as (...args: unknown[]) => string;
  i18n._ = i18n.t = (...args: unknown[]) => {
    const result = translate(...args);
    // Messages with elements in them can come out as lists.
    return typeof result === 'string' ? withProductName(result) : result;
  };
  return i18n;
}
