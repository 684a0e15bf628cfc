import { EarnBadges } from '@editor/account/community/EarnBadges';
import { useCatalogueStatus } from '@editor/services/Catalogue';
import { RouterContext } from '@editor/workbench/RouterContext';
import { useNavigation } from '@editor/workbench/useNavigation';
import { useDebouncedCallback } from '@foundation/hooks/useDebouncedCallback';
import { i18n, msg, t } from '@foundation/i18n';
import { useStoreValue } from '@foundation/Store';
import { hasService } from '@foundation/services/serviceUrls';
import { styled } from '@mui/material/styles';
import { CardWidget } from '@ui/layout/CardWidget';
import { LoadingPlaceholder } from '@ui/status/LoadingPlaceholder';
import { RetryPlaceholder } from '@ui/status/RetryPlaceholder';
import { Text } from '@ui/text/Text';
import { useContext, useState } from 'react';
import { PromotionsSlideshow } from '../announcements/PromotionsSlideshow';
import { ScrollingPage } from '../navigation/ScrollingPage';
import { ProductTiles } from '../products/ProductTiles';
import { useShopProducts } from '../products/useProductListings';
import { stores } from '../stores';

/** Products name their categories by these keys. The pictures are in `res/shop-categories/`. */
const shopCategories = {
  'game-template': { title: msg('Ready-made games'), picture: 'Game_Templates' },
  'full-game-pack': { title: msg('Full Game Asset Packs'), picture: 'Full_game_pack' },
  character: { title: msg('Characters'), picture: 'Characters' },
  props: { title: msg('Props'), picture: 'Props' },
  background: { title: msg('Backgrounds'), picture: 'Backgrounds' },
  'visual-effect': { title: msg('Visual Effects'), picture: 'Visual_Effects' },
  interface: { title: msg('UI/Interface'), picture: 'Interface' },
  prefab: { title: msg('Prefabs (Ready-to-use Objects)'), picture: 'Prefabs' },
  sounds: { title: msg('Sounds and musics'), picture: 'Sounds' },
};
type ShopCategory = keyof typeof shopCategories;

const isShopCategory = (key: string | null): key is ShopCategory =>
  key !== null && Object.hasOwn(shopCategories, key);

const CategoryGrid = styled('div')({
  display: 'grid',
  gridTemplateColumns: 'repeat(auto-fit, minmax(112px, 1fr))',
  gap: 10,
  marginBottom: 20,
  '& img': { display: 'block', width: '100%', aspectRatio: '16 / 9', objectFit: 'cover' },
  '& .title': { padding: '6px 8px', fontSize: 13, fontWeight: 600, lineHeight: 1.3, textAlign: 'center' },
});

/** How many more tiles of packs each approach to the bottom of the page adds. */
const assetStoreHomePageSize = 25;
/** All others are there from the start, unless there are so many that they would block the page. */
const mostTilesAtFirst = 250;
const showMoreDelay = 20;

interface AssetStoreHomeProps {
  onlyShowAssets?: boolean;
  displayPromotions?: boolean;
}

/** With what the store greets, or what there is of one category. */
export function AssetStoreHome({ onlyShowAssets, displayPromotions }: AssetStoreHomeProps) {
  const { navigator } = stores;
  const category = useStoreValue(navigator.store, ({ pages }) => pages.at(-1)!.openedShopCategory);
  const products = useShopProducts({ category, onlyShowAssets });
  const { error, onRetry } = useShopStatus();
  const { onOpenProfile } = useNavigation();
  const { navigateToRoute } = useContext(RouterContext);
  const playGame = () => navigateToRoute('play', { 'playable-game-id': 'random' });
  const [shownPages, setShownPages] = useState(1);
  const showMore = useDebouncedCallback(() => setShownPages(shownPages + 1), showMoreDelay);

  if (error)
    return (
      <RetryPlaceholder onRetry={onRetry}>
        {t('An error occurred when fetching the store content. Please try again later.')}
      </RetryPlaceholder>
    );
  if (!products) return <LoadingPlaceholder />;
  const isHome = category === null;
  const { bundles, assetPackBundles, gameTemplates, assetPacks } = products;
  let room = mostTilesAtFirst + assetStoreHomePageSize * (shownPages - 1);
  const take = <Tile,>(tiles: readonly Tile[], most = room): Tile[] => {
    const taken = tiles.slice(0, Math.min(most, room));
    room -= taken.length;
    return taken;
  };
  const shown = {
    bundles: take(bundles),
    assetPackBundles: take(assetPackBundles),
    gameTemplates: take(gameTemplates),
    assetPacks: take(assetPacks, assetStoreHomePageSize * shownPages),
  };
  const hasMore = room === 0 || shown.assetPacks.length < assetPacks.length;
  return (
    <ScrollingPage
      id="asset-store-home"
      data={{ isFiltered: String(!isHome) }}
      onScroll={(remainingScreens) => {
        if (remainingScreens <= 1.5 && hasMore) showMore();
      }}
    >
      {isHome && <Categories onlyShowAssets={onlyShowAssets} />}
      {isHome && displayPromotions && (
        <section style={{ display: 'flex', flexDirection: 'column', gap: 12, marginBottom: 20 }}>
          <Text noMargin size="block-title">
            {t('Promotions + Earn credits')}
          </Text>
          <PromotionsSlideshow />
          <EarnBadges
            onOpenProfile={onOpenProfile}
            onPlayGame={hasService('gamesWebsite') ? playGame : undefined}
          />
        </section>
      )}
      {isShopCategory(category) && <Text size="title">{i18n._(shopCategories[category].title)}</Text>}
      <ProductTiles title={t('Varnoth Bundles')} products={shown.bundles} />
      <ProductTiles title={t('Asset pack bundles')} products={shown.assetPackBundles} />
      <ProductTiles title={isHome && t('All game templates')} products={shown.gameTemplates} />
      <ProductTiles title={isHome && t('All asset packs')} products={shown.assetPacks} />
    </ScrollingPage>
  );
}

/** Sums up all catalogues that have products. */
function useShopStatus(): { error: unknown; onRetry(): void } {
  const { assets, assetPackListings, gameTemplates, bundles } = stores;
  const statuses = [
    useCatalogueStatus(assets),
    useCatalogueStatus(assetPackListings),
    useCatalogueStatus(gameTemplates),
    useCatalogueStatus(bundles),
  ];
  const failed = statuses.filter(({ error }) => error);
  return {
    error: failed[0]?.error,
    onRetry: () => {
      for (const { onRetry } of failed) onRetry();
    },
  };
}

function Categories({ onlyShowAssets }: { onlyShowAssets?: boolean }) {
  const { navigator } = stores;
  return (
    <>
      <Text size="block-title">{t('Explore by category')}</Text>
      <CategoryGrid>
        {Object.entries(shopCategories)
          .filter(([key]) => !onlyShowAssets || key !== 'game-template')
          .map(([key, { title, picture }]) => (
            <CardWidget
              key={key}
              id={`asset-pack-category-${key}`}
              size="large"
              onClick={() => navigator.openShopCategoryPage(key)}
            >
              <img src={`res/shop-categories/${picture}.jpeg`} alt="" />
              <div className="title">{i18n._(title)}</div>
            </CardWidget>
          ))}
      </CategoryGrid>
    </>
  );
}
