/** "1f0c3a52-..." for a UUID: enough to tell two of them apart. */
export const shortenUuidForDisplay = (uuid: string): string => `${uuid.split('-')[0]}-...`;
