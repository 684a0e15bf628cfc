/** Dark backgrounds get light texts, and the other way round. */
function isDark(color: string): boolean {
  // Expects hex notation. The three-digit form is doubled digit by digit, so "#fa0" becomes
  // "#ffaa00"; a longer one doesn't match the pattern and stays as it is. The slice then drops the
  // "#" and whatever follows the sixth digit, so the alpha part of "#ffaa0080" has no influence
  // and both colours end as "ffaa00".
  const digits = color.replace(/^#(.)(.)(.)$/, '#$1$1$2$2$3$3').slice(1, 7);
  // Each pair of digits is one channel from 0 to 255: "ffaa00" gives 255, 170 and 0. An empty text
  // has no pairs, so match returns null; the empty list and the defaults then make it black, which
  // counts as dark.
  const [red = 0, green = 0, blue = 0] = (digits.match(/../g) ?? []).map((part) => Number.parseInt(part, 16));
  // The weights add up to 1, so the sum stays between 0 and 255 and 128 is its middle. Green
  // counts most, as the eye sees it brightest: "#00ff00" gives 153 and is light, while "#ff0000"
  // gives 76.5 and is dark. "#ffaa00" gives 76.5 + 102 + 0 = 178.5, so it gets dark text. The
  // style sheet asks this for both its color-scheme and its text colour, so moving the limit
  // switches the browser's own controls and the texts together.
  return 0.3 * red + 0.6 * green + 0.1 * blue < 128;
}

/** The style sheet of the dialogs. Every colour comes from the background and the text on it. */
export const getLook = (background: string): string => `
  :root {
    color-scheme: ${isDark(background) ? 'dark' : 'light'};
    --back: ${background};
    --text: ${isDark(background) ? '#ece8df' : '#1c1b19'};
    --muted: color-mix(in srgb, var(--text) 65%, var(--back));
    --line: color-mix(in srgb, var(--text) 16%, var(--back));
    --hover: color-mix(in srgb, var(--text) 8%, var(--back));
    --selected: color-mix(in srgb, #4f9d5a 35%, var(--back));
    --focus: #6fb378;
    font: 14px/1.45 system-ui, sans-serif;
  }
  * { box-sizing: border-box; scrollbar-width: thin; scrollbar-color: var(--line) transparent; }
  body { margin: 0; height: 100vh; display: flex; flex-direction: column; color: var(--text); background: var(--back); }
  form { display: contents; }
  main { flex: 1; overflow: auto; padding: 20px 24px; }
  header, footer { display: flex; gap: 8px; padding: 12px 16px; align-items: center; }
  header { border-bottom: 1px solid var(--line); }
  footer { border-top: 1px solid var(--line); justify-content: flex-end; flex-wrap: wrap; }
  /* The first button of a form is the one that Enter presses. */
  footer.reversed { flex-direction: row-reverse; justify-content: flex-start; }
  h1 { font-size: 15px; margin: 0 0 6px; white-space: pre-wrap; overflow-wrap: anywhere; }
  p { margin: 0; white-space: pre-wrap; overflow-wrap: anywhere; color: var(--muted); }
  p:empty { display: none; }
  svg { flex: none; color: var(--muted); }
  a { color: inherit; text-decoration: none; }
  :focus-visible { outline: 2px solid var(--focus); outline-offset: 1px; }

  button, input[type='text'] { font: inherit; color: inherit; height: 32px; border: 1px solid var(--line); border-radius: 6px; }
  button { padding: 0 14px; min-width: 76px; background: var(--hover); cursor: pointer; }
  button:hover { background: var(--line); }
  button.main { color: var(--back); background: var(--text); border-color: var(--text); font-weight: 600; }
  button.quiet { background: none; border-color: transparent; }
  input[type='text'] { flex: 1; min-width: 160px; padding: 0 10px; background: color-mix(in srgb, black 12%, var(--back)); }

  .columns { flex: 1; display: flex; min-height: 0; }
  .columns main { padding: 8px; }
  .columns p { padding: 8px 10px; }
  p[role='alert'] { color: var(--text); font-weight: 600; }
  aside { width: 168px; padding: 8px; border-right: 1px solid var(--line); }
  aside a, li label { display: flex; align-items: center; gap: 10px; padding: 5px 10px; border-radius: 6px; }
  nav { flex: 1; display: flex; flex-wrap: wrap; align-items: center; }
  nav a { padding: 4px 7px; border-radius: 6px; }
  nav a:not(:last-child) { color: var(--muted); }
  nav a + a::before { content: '›'; margin-right: 10px; color: var(--muted); }
  aside a:hover, nav a:hover, li label:hover { background: var(--hover); }
  aside a[aria-current] { background: var(--line); }

  ul { list-style: none; margin: 0; padding: 0; user-select: none; }
  li label { position: relative; }
  li input[type='radio'] { position: absolute; opacity: 0; pointer-events: none; }
  li label:has(:checked) { background: var(--selected); }
  li label:has(:focus-visible) { outline: 2px solid var(--focus); outline-offset: -2px; }
  li .name { flex: 1; overflow: hidden; text-overflow: ellipsis; white-space: nowrap; }
  li small { width: 76px; text-align: right; color: var(--muted); font-size: 12px; white-space: nowrap; }
  li .time { width: 104px; }
`;
