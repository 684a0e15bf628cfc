/** Uploads to a URL that a service has signed. It needs no other authorization, and gets none. */
export async function putFile(url: string, content: Blob | string, type: string): Promise<void> {
  const response = await fetch(url, { method: 'PUT', headers: { 'Content-Type': type }, body: content });
  if (!response.ok) throw new Error(`The upload was refused with status ${response.status}.`);
}
