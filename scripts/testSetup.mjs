// Node.js only has `navigator` from version 21 on. PixiJS reads it when it is imported, as by extension modules.
globalThis.navigator ??= /** @type {Navigator} */ ({
  userAgent: 'Node.js',
  platform: process.platform,
  language: 'en-US',
});
