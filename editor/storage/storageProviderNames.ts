/** They are stored in recent files and preferences, so they never change. */
export const localFileStorageProviderName = 'LocalFile';
export const cloudStorageProviderName = 'Cloud';
export const browserIndexedDBStorageProviderName = 'BrowserIndexedDB';
export const urlStorageProviderName = 'UrlStorageProvider';
export const downloadFileStorageProviderName = 'DownloadFile';
