import { optionalRequire } from '../optionalRequire';

export function readBlobAsDataUrl(blob: Blob): Promise<string> {
  return new Promise((resolve, reject) => {
    const reader = new FileReader();
    reader.onload = () => resolve(reader.result as string);
    reader.onerror = () => reject(reader.error);
    reader.onabort = () => reject(new Error('Read aborted'));
    reader.readAsDataURL(blob);
  });
}

/** Null when the text isn't a data URL. */
export function dataUrlToBlob(dataUrl: string): Blob | null {
  const [head, content] = dataUrl.split(',');
  if (head === undefined || content === undefined) return null;
  const type = /:(.*?);/.exec(head)?.[1] || 'application/octet-stream';
  const bytes = Uint8Array.from(atob(content), (character) => character.charCodeAt(0));
  return new Blob([bytes], { type });
}

/** Makes the browser download a URL under a file name. */
export function openBlobDownloadUrl(url: string, fileName: string): void {
  if (!document.body) return;
  const link = document.createElement('a');
  link.style.display = 'none';
  link.href = url;
  link.download = fileName;
  document.body.append(link);
  link.click();
  link.remove();
}

/** Asks where on the desktop, and is a download in a browser. */
export async function saveBlobAs(blob: Blob, fileName: string): Promise<void> {
  const dialog = optionalRequire('dialog')?.promises;
  const channels = optionalRequire('channels');
  if (!dialog || !channels) {
    const url = URL.createObjectURL(blob);
    openBlobDownloadUrl(url, fileName);
    // The download has taken hold of the blob by then.
    setTimeout(() => URL.revokeObjectURL(url), 60_000);
    return;
  }
  const path = await dialog.showSaveDialog({ defaultPath: fileName });
  if (path)
    await channels.invoke('local-file-save-from-arraybuffer', new Uint8Array(await blob.arrayBuffer()), path);
}
