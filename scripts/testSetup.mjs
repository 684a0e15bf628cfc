// Node.js only has `navigator` from version 21 on. PixiJS reads it when it is imported, as by extension modules.
globalThis.navigator ??= /** @type {Navigator} */ ({
  userAgent: 'Node.js',
  platform: process.platform,
  language: 'en-US',
});

// Tests that render components wait for them as long as `expect.poll` does (vitest.config.ts).
if (globalThis.document) {
  const { configure } = await import('@testing-library/react');
  configure({ asyncUtilTimeout: 120_000 });
}
