import { type ReactNode, useEffect, useState } from 'react';

/** Gives its children an address for a blob: the empty text at first, and the last one while there is no blob. */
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
