import { getUserPublicProfilesByIds } from '@editor/account/users/publicProfiles';
import type { AssetStorePack, PrivateAssetPack } from '@editor/services/asset';
import { useCatalogue } from '@editor/services/Catalogue';
import type { ProductListingData } from '@editor/services/shop';
import { useLoaded } from '@foundation/hooks/useLoaded';
import { t } from '@foundation/i18n';
import { FlatButton } from '@ui/buttons/FlatButton';
import { HelpButton } from '@ui/buttons/HelpButton';
import { UserLink } from '@ui/chips/UserLink';
import { ImageWithFallback } from '@ui/media/ImageWithFallback';
import { Text } from '@ui/text/Text';
import { useOwnedLicense } from '../purchases/ownedProducts';
import { ProductLicenseOptions } from '../purchases/ProductLicenseOptions';
import { stores } from '../stores';
import { CreditedNames } from './CreditedNames';

/** At the top of the assets of a pack: what it is, whose it is, and what users may do with it. */
export function AssetPackHeader({ pack }: { pack: AssetStorePack | PrivateAssetPack }) {
  const { assets, assetPackListings } = stores;
  const catalogue = useCatalogue(assets);
  const packListings = useCatalogue(assetPackListings);
  const imageUrl = 'thumbnailUrl' in pack ? pack.thumbnailUrl : pack.previewImageUrls[0];
  const authors = ('authors' in pack && pack.authors?.map(getName)) || [];
  const licenses = ('licenses' in pack && pack.licenses?.map(getName)) || [];
  const listing = 'id' in pack ? packListings?.find(({ id }) => id === pack.id) : undefined;
  return (
    <div style={{ display: 'flex', flexWrap: 'wrap', gap: 16, marginBottom: 16 }}>
      {imageUrl && (
        <ImageWithFallback
          src={imageUrl}
          alt={t('Preview image of asset pack {0}', { 0: pack.name })}
          style={{
            width: 240,
            aspectRatio: '16 / 9',
            alignSelf: 'flex-start',
            objectFit: 'cover',
            borderRadius: 8,
          }}
        />
      )}
      <div style={{ flex: '1 1 240px', minWidth: 0 }}>
        <Text noMargin size="title">
          {pack.name}
        </Text>
        {authors.length > 0 && (
          <Text>
            {t('by')} <CreditedNames names={authors} known={catalogue?.authors ?? []} />
          </Text>
        )}
        {licenses.length > 0 && (
          <Text>
            {t('Type of License:')}{' '}
            <CreditedNames names={licenses.slice(0, 1)} known={catalogue?.licenses ?? []} />
          </Text>
        )}
        {listing && <BoughtPack listing={listing} />}
      </div>
    </div>
  );
}

const getName = ({ name }: { name: string }) => name;

function BoughtPack({ listing }: { listing: ProductListingData }) {
  const { navigator } = stores;
  const { sellerId } = listing;
  const ownedLicense = useOwnedLicense(listing);
  const { value: profiles } = useLoaded(() => getUserPublicProfilesByIds([sellerId]), [sellerId]);
  const seller = profiles?.[sellerId];
  return (
    <>
      <Text style={{ minHeight: '1.5em' }}>
        {seller && (
          <>
            {t('by')} <UserLink user={seller} />
          </>
        )}
      </Text>
      {ownedLicense && (
        <ProductLicenseOptions value={ownedLicense} product={listing} ownedLicense={ownedLicense} />
      )}
      <div style={{ display: 'flex', alignItems: 'center', marginTop: 8 }}>
        {ownedLicense && <HelpButton helpPagePath="/asset-store/license-agreement" />}
        <FlatButton
          primary
          label={t('Open in Store')}
          onClick={() =>
            navigator.openInformationPage(
              { openedPrivateAssetPackListingData: listing },
              { clearSearchText: true },
            )
          }
        />
      </div>
    </>
  );
}
