import type { AssetStorePack } from '@editor/services/asset';
import { useCatalogue, useCatalogueStatus } from '@editor/services/Catalogue';
import { t } from '@foundation/i18n';
import { EditorWindow } from '@foundation/window/EditorWindow';
import { CardWidget } from '@ui/layout/CardWidget';
import { ScrollView } from '@ui/layout/ScrollView';
import { ImageWithFallback } from '@ui/media/ImageWithFallback';
import { LoadingPlaceholder } from '@ui/status/LoadingPlaceholder';
import { RetryPlaceholder } from '@ui/status/RetryPlaceholder';
import { Text } from '@ui/text/Text';
import { ShopTiles } from '../products/ShopTiles';
import { useStores } from '../StoresContext';

/** With which the store greets: the packs that are free, then those that are sold. */
export function PackTiles() {
  const { assets, navigator } = useStores();
  const catalogue = useCatalogue(assets);
  const { error, onRetry } = useCatalogueStatus(assets);
  if (!catalogue)
    return error ? (
      <RetryPlaceholder onRetry={onRetry}>
        {t("Can't load the results. Verify your internet connection or retry later.")}
      </RetryPlaceholder>
    ) : (
      <LoadingPlaceholder />
    );
  return (
    <ScrollView>
      <div style={{ display: 'grid', gap: 10, gridTemplateColumns: 'repeat(auto-fill, minmax(220px, 1fr))' }}>
        {catalogue.publicAssetPacks.map((pack) => (
          <PublicAssetPackTile
            key={pack.tag}
            assetPack={pack}
            onSelect={() => {
              if (pack.externalWebLink) EditorWindow.openExternalURL(pack.externalWebLink);
              else navigator.openPackPage(pack);
            }}
          />
        ))}
      </div>
      <ShopTiles />
    </ScrollView>
  );
}

const PublicAssetPackTile = ({ assetPack, onSelect }: { assetPack: AssetStorePack; onSelect(): void }) => (
  <CardWidget id={`asset-pack-${assetPack.tag.replace(/\s/g, '-')}`} size="large" onClick={onSelect}>
    <ImageWithFallback
      src={assetPack.thumbnailUrl}
      alt={t('Preview image of asset pack {0}', { 0: assetPack.name })}
      loading="lazy"
      style={{ width: '100%', aspectRatio: '16 / 9', objectFit: 'cover' }}
    />
    <div style={{ padding: '6px 10px 10px' }}>
      <Text noMargin size="sub-title">
        {assetPack.name}
      </Text>
      <Text noMargin size="body-small" color="primary">
        {[t('{0} Assets', { 0: assetPack.assetsCount }), assetPack.userFriendlyPrice]
          .filter(Boolean)
          .join(' - ')}
      </Text>
    </div>
  </CardWidget>
);
