export const readAsDataUrl = (content: Blob): Promise<string> =>
  new Promise((resolve, reject) => {
    const reader = new FileReader();
    reader.onload = () => resolve(reader.result as string);
    reader.onerror = () => reject(reader.error);
    reader.readAsDataURL(content);
  });

/** Ignores the URL's MIME type: local files arrive as text/plain. */
export const readDataUrl = async (dataUrl: string): Promise<Blob> =>
  new Blob([await (await fetch(dataUrl)).arrayBuffer()]);
