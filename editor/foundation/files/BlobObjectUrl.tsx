import { type ReactNode, useEffect, useState } from 'react';

/**
 * Passes an object URL for a blob to its children: an empty string at first, and the last URL while there is no blob.
 */
export function BlobObjectUrl({
  blob,
  children,
}: {
  blob: Blob | null | undefined;
  children: (url: string) => ReactNode;
}) {
  const [url, setUrl] = useState('');
  useEffect(() => {
    if (blob) setUrl(URL.createObjectURL(blob));
  }, [blob]);
  useEffect(() => () => URL.revokeObjectURL(url), [url]);
  return children(url);
}
