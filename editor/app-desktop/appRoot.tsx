import { t } from '@foundation/i18n';
import { ProductConfig } from '@foundation/ProductConfig';

/** Stands in until the editor's screens are there. */
export const create = () => (
  <main style={{ padding: 40, color: '#d0d0d0', fontFamily: 'sans-serif' }}>
    <h1>{ProductConfig.productName}</h1>
    <p>{t("The editor's screens aren't there yet.")}</p>
  </main>
);
