/*
 * Renders the page of one asset from two sources: the short header, which is there from the start,
 * and the full asset, which a catalogue made for this page loads. Name, tags and similar assets
 * need just the header, while the description, authors, effect files and sprite animations wait
 * for the asset. The preview and the authors get the asset as null until then and fill in later.
 * Clicks on a tag or on a similar asset go back to the caller through the two callbacks.
 */
import { useAuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import { getUserPublicProfilesByIds } from '@editor/account/users/publicProfiles';
import type { Asset, AssetShortHeader } from '@editor/services/asset';
import { Catalogue, useCatalogue } from '@editor/services/Catalogue';
import { useLoaded } from '@foundation/hooks/useLoaded';
import { msg, t } from '@foundation/i18n';
import { useStoreValue } from '@foundation/Store';
import { capitalize } from '@foundation/text/capitalize';
import { IconButton } from '@ui/buttons/IconButton';
import { Chip } from '@ui/chips/Chip';
import { UserLink } from '@ui/chips/UserLink';
import { SelectField } from '@ui/fields/SelectField';
import { SelectOption } from '@ui/fields/SelectOption';
import { outlineIcon } from '@ui/icons/outlineIcon';
import { CheckeredBackground } from '@ui/media/CheckeredBackground';
import { CenteredEmptyMessage } from '@ui/status/EmptyMessage';
import { LoadingPlaceholder } from '@ui/status/LoadingPlaceholder';
import { RetryPlaceholder } from '@ui/status/RetryPlaceholder';
import { MarkdownText } from '@ui/text/MarkdownText';
import { Text } from '@ui/text/Text';
import { ChevronLeft, ChevronRight } from 'lucide-react';
import { Fragment, type ReactNode, useMemo, useState } from 'react';
import { fetchAssets } from '../install/installAssets';
import { readAssetAnimations, readEffectAssets } from '../install/objectAssets';
import { ScrollingPage } from '../navigation/ScrollingPage';
import { stores } from '../stores';
import { AssetAnimation } from './AssetAnimation';
import { AssetGrid } from './AssetGrid';
import { AssetPreviewImage } from './AssetPreviewImage';
import { getEffectMetadataForAsset, isEffectAsset, isPixelArtAsset } from './assetKinds';
import { CreditedNames } from './CreditedNames';
import { SimilarAssetFilter } from './searchFilters';
import { useAssetSearch } from './useAssetSearch';

const PreviousIcon = outlineIcon(ChevronLeft);
const NextIcon = outlineIcon(ChevronRight);
const similarAssetsShown = 60;
const assetTagChipsShown = 5;

interface AssetDetailsProps {
  assetShortHeader: AssetShortHeader;
  onOpenDetails(asset: AssetShortHeader): void;
  onTagSelection(tag: string): void;
}

/** The page of an asset. Whoever shows the store offers to add it. Give it the asset's id as its key. */
export function AssetDetails({ assetShortHeader, onOpenDetails, onTagSelection }: AssetDetailsProps) {
  const session = useAuthenticatedUser((user) => user.session);
  // A catalogue for a single asset brings the error state and the retry used below. It must be
  // memoized: a new one at every render would start without its content again. Another session or
  // header makes a new one. `fetchAssets` takes and returns a list, of which this page needs the
  // first entry.
  const details = useMemo(
    () =>
      new Catalogue('asset', 'asset', async () => {
        const [asset] = await fetchAssets({ stores, session }, [assetShortHeader]);
        return asset!;
      }),
    [stores, session, assetShortHeader],
  );
  const asset = useCatalogue(details);
  const error = useStoreValue(details.store, (state) => state.error);
  const { name, shortDescription, tags } = assetShortHeader;
  // Empty until the shared catalogue has loaded; the license's name is passed on regardless.
  const licenses = useCatalogue(stores.assets)?.licenses ?? [];
  // Names of the resources of all effects in the asset, in one flat list. While it is empty, the
  // "Files:" line is left out.
  const effectFiles = asset
    ? readEffectAssets(asset).flatMap(({ resources }) => resources.map((resource) => resource.name))
    : [];

  // An error replaces the license, description, effect sentence and files, but leaves the tags and
  // similar assets usable. Of 7 tags, 5 become chips that can be clicked, followed by one that
  // says "+ 2 tag(s)".
  return (
    <ScrollingPage>
      <div style={{ display: 'flex', flexWrap: 'wrap', gap: 24, marginBottom: 16 }}>
        <AssetPreview assetShortHeader={assetShortHeader} asset={asset} />
        <div style={{ flex: '1 1 280px', minWidth: 0 }}>
          <Text noMargin size="title" style={{ overflowWrap: 'anywhere' }}>
            {name}
          </Text>
          <Authors asset={asset} />
          {error ? (
            <RetryPlaceholder onRetry={() => void details.reload()}>
              {t('Error while loading the asset. Verify your internet connection or try again later.')}
            </RetryPlaceholder>
          ) : (
            <>
              <Text>
                {t('Type of License:')}{' '}
                <CreditedNames names={[assetShortHeader.license || '-']} known={licenses} />
              </Text>
              {asset ? (
                <MarkdownText source={asset.description} allowParagraphs />
              ) : (
                <Text hidden>{shortDescription || name}</Text>
              )}
              <EffectSentence assetShortHeader={assetShortHeader} />
              {effectFiles.length > 0 && (
                <Text>
                  {t('Files:')} {effectFiles.join(', ')}
                </Text>
              )}
            </>
          )}
          <div style={{ display: 'flex', flexWrap: 'wrap', gap: 6, marginTop: 12 }}>
            {tags.slice(0, assetTagChipsShown).map((tag) => (
              <Chip key={tag} size="small" label={capitalize(tag)} onClick={() => onTagSelection(tag)} />
            ))}
            {tags.length > assetTagChipsShown && (
              <Chip size="small" label={t('+ {0} tag(s)', { 0: tags.length - assetTagChipsShown })} />
            )}
          </div>
        </div>
      </div>
      <Text size="block-title">{t('You might like')}</Text>
      <SimilarAssets assetShortHeader={assetShortHeader} onOpenDetails={onOpenDetails} />
    </ScrollingPage>
  );
}

function Authors({ asset }: { asset: Asset | null }) {
  const known = useCatalogue(stores.assets)?.authors;
  // Joined to a string so that the dependency below is compared by value: a new array with the
  // same ids doesn't load the profiles again. No ids at all give undefined or an empty string, and
  // then nothing is requested. The ids must not contain commas, since the string is split at them.
  const authorIds = asset?.authorIds?.join();
  const { value } = useLoaded(
    async () => (authorIds ? getUserPublicProfilesByIds(authorIds.split(',')) : null),
    [authorIds],
  );
  const profiles = Object.values(value ?? {});
  const authors = asset?.authors ?? [];
  // The minimum height keeps the line's place while the names load, so that what is below doesn't
  // jump. For the commas, credited names and profiles count as one row: after 2 names the first
  // profile has 2 + 0 > 0 and gets a comma, but without names it gets none.
  return (
    <Text style={{ minHeight: '1.5em' }}>
      {authors.length + profiles.length > 0 && (
        <>
          {t('by')} <CreditedNames names={authors} known={known ?? []} />
          {profiles.map((profile, index) => (
            <Fragment key={profile.id}>
              {authors.length + index > 0 && ', '}
              <UserLink user={{ ...profile, username: profile.username || t('Varnoth user') }} />
            </Fragment>
          ))}
        </>
      )}
    </Text>
  );
}

/** What an effect does, and where it works. */
function EffectSentence({ assetShortHeader }: { assetShortHeader: AssetShortHeader }) {
  const metadata = getEffectMetadataForAsset(assetShortHeader);
  if (!metadata) return null;
  const name = { 0: metadata.getFullName() };
  // The order of the checks matters. An effect for 3D alone may lack the mark that it doesn't work
  // for objects, and would be offered for objects if that were asked first. What reaches the last
  // choice works on layers but not on objects.
  const describePlace = () => {
    if (metadata.isMarkedAsOnlyWorkingFor3D())
      return t('A "{0}" effect, to add on a 3D layer of a scene.', name);
    if (!metadata.isMarkedAsNotWorkingForObjects())
      return t('A "{0}" effect, to add on an object or on a 2D layer of a scene.', name);
    return metadata.isMarkedAsOnlyWorkingFor2D()
      ? t('A "{0}" effect, to add on a 2D layer of a scene.', name)
      : t('A "{0}" effect, to add on a layer of a scene.', name);
  };
  return (
    <Text>
      {describePlace()} {metadata.getDescription()}
    </Text>
  );
}

interface AssetPreviewProps {
  assetShortHeader: AssetShortHeader;
  asset: Asset | null;
}

/** A picture, or the animations of a sprite. */
function AssetPreview({ assetShortHeader, asset }: AssetPreviewProps) {
  // This index outlives a change of props, which is why the page needs the asset's id as its key:
  // otherwise the next asset would open at the animation chosen for the previous one.
  const [chosenIndex, setIndex] = useState(0);
  const { name, objectType } = assetShortHeader;
  const animations = useMemo(() => (asset ? readAssetAnimations(asset) : []), [asset]);
  // Undefined while there are no animations, in which case a loaded sprite has no picture.
  const animation = animations[chosenIndex];
  // Wraps around at both ends. With 4 animations, a step of -1 from the first gives (0 - 1 + 4) %
  // 4 = 3; without the added length, the remainder would be -1. The buttons that call it exist
  // only for two or more animations, so it never divides by zero.
  const step = (distance: number) =>
    setIndex((chosenIndex + distance + animations.length) % animations.length);

  const renderPicture = (): ReactNode => {
    // The last picture of an effect shows it at its best.
    if (isEffectAsset(assetShortHeader)) {
      // `slice(-1)` keeps a list, and an empty one stays empty. The header is copied because the
      // same object is used elsewhere on the page.
      const previewImageUrls = assetShortHeader.previewImageUrls.slice(-1);
      return <AssetPreviewImage assetShortHeader={{ ...assetShortHeader, previewImageUrls }} />;
    }
    // Pictures of other kinds come from the header and needn't wait for the asset.
    if (objectType !== 'sprite') return <AssetPreviewImage assetShortHeader={assetShortHeader} />;
    if (!asset) return <LoadingPlaceholder />;
    // The key makes each animation start at its first frame. If the component were kept, a frame
    // index of 7 would point past the end of an animation of 3 frames, and no image would be
    // visible until the next tick.
    return (
      animation && (
        <AssetAnimation
          key={chosenIndex}
          name={name}
          frames={animation.frames}
          timeBetweenFrames={animation.timeBetweenFrames}
          isPixelArt={isPixelArtAsset(assetShortHeader)}
        />
      )
    );
  };
  return (
    <div style={{ flex: '0 1 320px', minWidth: 240 }}>
      <div style={{ position: 'relative', height: 250, overflow: 'hidden', borderRadius: 8 }}>
        <CheckeredBackground />
        <div style={{ position: 'absolute', inset: 16, display: 'flex' }}>{renderPicture()}</div>
      </div>
      {animations.length > 1 && (
        <div style={{ display: 'flex', alignItems: 'center', gap: 4, marginTop: 8 }}>
          <IconButton size="small" tooltip={msg('Previous animation')} onClick={() => step(-1)}>
            <PreviousIcon />
          </IconButton>
          <SelectField
            fullWidth
            margin="none"
            textAlign="center"
            value={chosenIndex}
            onChange={(_event, _index, value) => setIndex(Number(value))}
          >
            {animations.map((each, index) => (
              <SelectOption
                // biome-ignore lint/suspicious/noArrayIndexKey: their names may be equal
                key={index}
                value={index}
                label={each.name ? capitalize(each.name) : t('Default')}
                shouldNotTranslate
              />
            ))}
          </SelectField>
          <IconButton size="small" tooltip={msg('Next animation')} onClick={() => step(1)}>
            <NextIcon />
          </IconButton>
        </div>
      )}
    </div>
  );
}

/**
 * Searches the whole catalogue with a filter made from this asset and keeps the first 60 results.
 */
function SimilarAssets({
  assetShortHeader,
  onOpenDetails,
}: Pick<AssetDetailsProps, 'assetShortHeader' | 'onOpenDetails'>) {
  const search = useAssetSearch();
  // Memoized because the page renders again when its asset arrives, which changes nothing here.
  // Null while there is no search yet, which the grid takes as still loading; an empty list shows
  // the placeholder instead.
  const similar = useMemo(
    () =>
      search?.find({ filters: [new SimilarAssetFilter(assetShortHeader)] }).slice(0, similarAssetsShown) ??
      null,
    [search, assetShortHeader],
  );
  // The page around it scrolls already, so the grid must not.
  return (
    <AssetGrid
      noScroll
      assets={similar}
      noResultPlaceholder={
        <CenteredEmptyMessage style={{ justifyContent: 'start', padding: '10px 0' }}>
          {t('No similar asset was found.')}
        </CenteredEmptyMessage>
      }
      onOpenDetails={onOpenDetails}
    />
  );
}
