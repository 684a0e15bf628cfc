import { useAuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import { addTokenToUrl } from '@foundation/files/boughtFiles';
import { useStoreValue } from '@foundation/Store';
import { ImageWithFallback } from '@ui/media/ImageWithFallback';
import { transparentImage } from '@ui/media/UsageTaggedImage';
import { type ComponentProps, useEffect, useState } from 'react';
import { stores } from '../stores';
import { isPrivateAssetUrl } from './assetKinds';

const mostRenewals = 3;

/** An image of the store. Those of assets that the user has bought need a token, which expires. */
export function AuthorizedAssetImage({ src, ...imageProps }: ComponentProps<typeof ImageWithFallback>) {
  return src !== undefined && isPrivateAssetUrl(src) ? (
    <PrivateImage key={src} {...imageProps} src={src} />
  ) : (
    <ImageWithFallback src={src} {...imageProps} />
  );
}

function PrivateImage({ src, ...imageProps }: ComponentProps<typeof ImageWithFallback> & { src: string }) {
  const { privateAssets } = stores;
  const session = useAuthenticatedUser((user) => user.session);
  useStoreValue(privateAssets.store, ({ authorization }) => authorization);
  const token = session && privateAssets.getToken(session);
  const [renewals, setRenewals] = useState(0);

  const renew = async () => {
    if (!session) return;
    try {
      await privateAssets.renewToken(session);
    } catch (error) {
      console.error('Unable to get a token for private assets:', error);
    }
  };
  const needsToken = session !== null && !token;
  // biome-ignore lint/correctness/useExhaustiveDependencies: a failed renewal isn't repeated without end
  useEffect(() => {
    if (needsToken) void renew();
  }, [needsToken]);

  return (
    <ImageWithFallback
      {...imageProps}
      // The image is loaded again, even if the service has given the same token.
      key={renewals}
      src={token ? addTokenToUrl(src, token) : transparentImage}
      onError={(event) => {
        if (renewals === mostRenewals || !session) return imageProps.onError?.(event);
        console.warn('Error while fetching image, fetching a new token...');
        // Another image may have renewed it meanwhile.
        const isRenewed = token !== privateAssets.getToken(session);
        void (isRenewed ? Promise.resolve() : renew()).then(() => setRenewals(renewals + 1));
      }}
    />
  );
}
