/*
 * Presents an example as a shop tile that is marked as free.
 */
import type { ExampleShortHeader } from '@editor/services/asset';
import { t } from '@foundation/i18n';
import { ShopTile } from './ShopTile';

interface ExampleTileProps {
  example: ExampleShortHeader;
  disabled?: boolean;
  onSelect(example: ExampleShortHeader): void;
}

/**
 * Shows the first preview image only. Disabling works by leaving out the handler, so the tile then
 * has nothing to call.
 */
export const ExampleTile = ({ example, disabled, onSelect }: ExampleTileProps) => (
  <ShopTile
    id={`example-${example.slug}`}
    imageUrl={example.previewImageUrls[0]}
    name={example.name}
    note={example.shortDescription}
    price={t('Free')}
    onSelect={disabled ? undefined : () => onSelect(example)}
  />
);
