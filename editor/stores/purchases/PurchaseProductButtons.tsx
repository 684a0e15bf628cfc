/*
 * Shows the buttons that buy a product and settles which usage type their prices belong to. If the
 * selected type has no credit price, another one takes its place, and the parent is told through
 * onUsageTypeChange. The clicks go to the parent's callbacks.
 */
import type { ProductListingData } from '@editor/services/shop';
import { i18n, t } from '@foundation/i18n';
import { FlatButton } from '@ui/buttons/FlatButton';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { CoinIcon } from '@ui/icons/icons';
import { type ReactNode, useEffect } from 'react';
import { findPrice, getProductPriceText } from '../products/productPrices';

interface PurchaseProductButtonsProps {
  productListingData: ProductListingData;
  selectedUsageType: string;
  onUsageTypeChange?(usageType: string): void;
  onClickBuy(): void;
  onClickBuyWithCredits?(): void;
  additionalButton?: ReactNode;
}

/** Buys a product with money or, unless it is a bundle, with credits. */
export function PurchaseProductButtons({
  productListingData,
  selectedUsageType,
  ...props
}: PurchaseProductButtonsProps) {
  const { id, productType, prices, creditPrices } = productListingData;
  const isBundle = productType === 'BUNDLE';
  const firstUsageType = findPrice(prices)?.usageType;
  // Bundles pass without a credit price, so their selected usage type is kept as it is.
  const hasCreditPrice = isBundle || !!findPrice(creditPrices, selectedUsageType);
  // If 'commercial' is selected and just 'default' has a credit price, firstUsageType is used.
  const usageType = hasCreditPrice ? selectedUsageType : firstUsageType;
  const creditPrice = isBundle ? undefined : findPrice(creditPrices, usageType ?? '');
  const { onUsageTypeChange } = props;
  // Once the parent has adopted the reported type, both values are equal and the effect stays
  // quiet, so there is no loop.
  useEffect(() => {
    if (usageType !== undefined && usageType !== selectedUsageType) onUsageTypeChange?.(usageType);
  }, [usageType, selectedUsageType, onUsageTypeChange]);

  // Comes after useEffect because hooks must run in the same order at each render. The money
  // button and additionalButton are left out as well.
  if (!isBundle && !creditPrice) {
    console.error(`Unable to find a credit price for product ${id}, usage type ${usageType}`);
    return null;
  }
  const elementId = `buy-${productType.toLowerCase()}`;
  return (
    <div style={{ display: 'flex', flexWrap: 'wrap', gap: 8 }}>
      {creditPrice && (
        <FlatButton
          primary
          id={`${elementId}-with-credits`}
          leftIcon={<CoinIcon fontSize="small" />}
          label={t('Buy for {0} credits', { 0: i18n.number(creditPrice.amount) })}
          onClick={props.onClickBuyWithCredits}
        />
      )}
      <RaisedButton
        primary
        id={elementId}
        label={t('Buy for {formattedProductPriceText}', {
          formattedProductPriceText: getProductPriceText(productListingData, usageType),
        })}
        onClick={props.onClickBuy}
      />
      {props.additionalButton}
    </div>
  );
}
