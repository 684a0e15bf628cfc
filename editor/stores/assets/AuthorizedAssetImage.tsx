import { useAuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import { useStoreValue } from '@foundation/Store';
import { ImageWithFallback } from '@ui/media/ImageWithFallback';
import { transparentImage } from '@ui/media/UsageTaggedImage';
import { type ComponentProps, useEffect, useRef } from 'react';
import { useStores } from '../StoresContext';
import { isPrivateAssetUrl } from './assetKinds';
import { addTokenToUrl } from './PrivateAssets';

/** An image of the store. Those of assets that the user has bought need a token, which expires. */
export function AuthorizedAssetImage({ src, ...imageProps }: ComponentProps<typeof ImageWithFallback>) {
  const { privateAssets } = useStores();
  const session = useAuthenticatedUser((user) => user.session);
  useStoreValue(privateAssets.store, ({ authorization }) => authorization);
  const isPrivate = src !== undefined && isPrivateAssetUrl(src);
  const token = isPrivate && session ? privateAssets.getToken(session) : null;
  const hasRenewed = useRef(false);

  const renew = () => {
    if (session)
      privateAssets
        .renewToken(session)
        .catch((error) => console.error('Unable to get a token for private assets:', error));
  };
  const needsToken = isPrivate && session !== null && !token;
  // biome-ignore lint/correctness/useExhaustiveDependencies: a failed renewal isn't repeated without end
  useEffect(() => {
    if (needsToken) renew();
  }, [needsToken]);

  if (!isPrivate) return <ImageWithFallback src={src} {...imageProps} />;
  return (
    <ImageWithFallback
      {...imageProps}
      src={token ? addTokenToUrl(src, token) : transparentImage}
      onError={() => {
        if (hasRenewed.current || !session) return;
        hasRenewed.current = true;
        // Another image may have renewed it meanwhile.
        if (token === privateAssets.getToken(session)) renew();
      }}
    />
  );
}
