const maxNames = 6;

/** The user-facing function names in a stack trace. The innermost call always comes first. */
function readNames(stack: string): string[] {
  const frames = stack.matchAll(/^\s*at (?:async )?([^\s(]+)(?: \[as ([^\]]+)\])?/gm);
  return [...frames].flatMap(([, name = '', alias], index) => {
    const shown = alias ?? name;
    const generated = /^vnrt\.evtsExt__(.+?)__(.+?)\.(?:.+?\.(?:prototype\.)?(.+)Context\.)?func$/.exec(
      shown,
    );
    if (generated) {
      const [extension, owner, method] = generated.slice(1).map((part) => part?.replaceAll('_95', '_'));
      return [`${extension}::${owner}${method ? `.${method}` : ''}`];
    }
    if (shown.startsWith('userFunc0x')) return ['JavaScript code event'];
    return index === 0 ? [shown] : [];
  });
}

/** "Extension::Function → JavaScript code event": through which functions of extensions an error came. */
export function getCallChainFromStack(stack: string): string | null {
  const chain = readNames(stack)
    .filter((name, index, names) => name !== names[index - 1])
    .reverse();
  if (chain.length === 0) return null;
  const shown = chain.length > maxNames ? [...chain.slice(0, 2), '…', ...chain.slice(-3)] : chain;
  return shown.join(' → ');
}
