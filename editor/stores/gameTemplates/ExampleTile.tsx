import type { ExampleShortHeader } from '@editor/services/asset';
import { t } from '@foundation/i18n';
import { ShopTile } from '../products/ShopTile';

interface ExampleTileProps {
  /** Differs between the home page and the dialog for a new game, which opens over it with the same examples. */
  id: string;
  example: ExampleShortHeader;
  disabled?: boolean;
  onSelect(example: ExampleShortHeader): void;
}

export const ExampleTile = ({ id, example, disabled, onSelect }: ExampleTileProps) => (
  <ShopTile
    id={id}
    imageUrl={example.previewImageUrls[0]}
    name={example.name}
    note={example.shortDescription}
    price={t('Free')}
    onSelect={disabled ? undefined : () => onSelect(example)}
  />
);
