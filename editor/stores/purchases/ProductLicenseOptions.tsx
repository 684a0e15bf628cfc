import { useCatalogue } from '@editor/services/Catalogue';
import type { ProductListingData } from '@editor/services/shop';
import { i18n, t } from '@foundation/i18n';
import { useStoreValue } from '@foundation/Store';
import { selectLocalizedText } from '@foundation/text/selectLocalizedText';
import FormControlLabel from '@mui/material/FormControlLabel';
import Radio from '@mui/material/Radio';
import RadioGroup from '@mui/material/RadioGroup';
import { CheckIcon } from '@ui/icons/icons';
import { Surface } from '@ui/layout/Surface';
import { LoadedContent } from '@ui/status/LoadedContent';
import { Text } from '@ui/text/Text';
import { findPrice, getProductPriceText } from '../products/productPrices';
import { stores } from '../stores';

interface ProductLicenseOptionsProps {
  /** The chosen license, as the usage type of its price. */
  value: string;
  onChange?(usageType: string): void;
  product: ProductListingData;
  /** Whoever owns the product sees no other. */
  ownedLicense: string | null;
}

/** The licenses under which a product is sold, with their prices. */
export function ProductLicenseOptions({
  value,
  onChange,
  product,
  ownedLicense,
}: ProductLicenseOptionsProps) {
  const { licenses } = stores;
  const content = useCatalogue(licenses);
  const error = useStoreValue(licenses.store, (state) => state.error);
  const offered = content?.[product.productType === 'GAME_TEMPLATE' ? 'gameTemplate' : 'assetPack'].filter(
    ({ id }) => findPrice(product.prices, id) && (!ownedLicense || id === ownedLicense),
  );
  return (
    <LoadedContent
      value={offered}
      error={error}
      errorText={t("Can't load the licenses. Verify your internet connection or try again later.")}
      onRetry={() => void licenses.reload()}
    >
      {(options) => (
        <RadioGroup value={value} onChange={(_event, usageType) => onChange?.(usageType)} style={{ gap: 8 }}>
          {options.map(({ id, nameByLocale, descriptionByLocale }) => (
            <Surface
              key={id}
              id={`license-${id}`}
              variant="outlined"
              background="medium"
              style={{
                padding: '4px 12px 8px',
                borderRadius: 8,
                ...(id === value && !ownedLicense && { borderColor: 'var(--theme-secondary-color)' }),
              }}
            >
              <FormControlLabel
                value={id}
                disabled={!!ownedLicense}
                control={
                  ownedLicense ? (
                    <CheckIcon style={{ margin: 9 }} />
                  ) : (
                    <Radio color="secondary" size="small" />
                  )
                }
                label={
                  <span style={{ display: 'flex', justifyContent: 'space-between', gap: 8 }}>
                    <b>{selectLocalizedText(i18n, nameByLocale)}</b>
                    {!ownedLicense && <span>{getProductPriceText(product, id)}</span>}
                  </span>
                }
                style={{ width: '100%', marginRight: 0 }}
                slotProps={{ typography: { style: { flex: 1 } } }}
              />
              <Text noMargin color="secondary" style={{ paddingLeft: 28 }}>
                {selectLocalizedText(i18n, descriptionByLocale)}
              </Text>
            </Surface>
          ))}
        </RadioGroup>
      )}
    </LoadedContent>
  );
}
