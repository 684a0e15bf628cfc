import { t } from '@foundation/i18n';
import { ProductConfig } from '@foundation/ProductConfig';

/** Stands in until the editor works in a browser, too. */
export const create = () => (
  <main style={{ padding: 40, color: '#d0d0d0', fontFamily: 'sans-serif' }}>
    <h1>{ProductConfig.productName}</h1>
    <p>{t("The editor doesn't run in a browser yet. It does as a desktop application.")}</p>
  </main>
);
