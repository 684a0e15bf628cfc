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
  // As browsers do with closed ones. happy-dom can't open any.
  document.head.insertAdjacentHTML('beforeend', '<style>[popover] { display: none }</style>');
}
