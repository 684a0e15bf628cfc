import type { AssetShortHeader } from '@editor/services/asset';
import { t } from '@foundation/i18n';
import { ResponsiveRowStack } from '@ui/layout/ResponsiveRowStack';
import { ScrollView } from '@ui/layout/ScrollView';
import { CheckeredBackground } from '@ui/media/CheckeredBackground';
import { Text } from '@ui/text/Text';
import { AssetPreviewImage } from './AssetPreviewImage';

/** The page of an asset. Whoever shows the store offers to add it. */
export const AssetDetails = ({ assetShortHeader }: { assetShortHeader: AssetShortHeader }) => (
  <ScrollView>
    <ResponsiveRowStack noMargin>
      <div style={{ position: 'relative', flex: 1, aspectRatio: '16 / 9', minWidth: 240 }}>
        <CheckeredBackground borderRadius={8} />
        <AssetPreviewImage assetShortHeader={assetShortHeader} />
      </div>
      <div style={{ flex: 1 }}>
        <Text size="title">{assetShortHeader.name}</Text>
        <Text>{assetShortHeader.shortDescription}</Text>
        <Text color="secondary">{t('Type of License: {0}', { 0: assetShortHeader.license })}</Text>
      </div>
    </ResponsiveRowStack>
  </ScrollView>
);
