import * as pathFunctions from 'pathe';

/** "//server/share" and the path there. With "." or "?" for a server, it names devices. */
const networkPath = /^[/\\]{2}(?![.?][/\\])([^/\\]+)[/\\]+([^/\\]+)[/\\]*(.*)$/s;

/** The share is empty for a path on this computer. */
function splitShare(path: string): [share: string, path: string] {
  const [, server, share, rest] = networkPath.exec(path) ?? [];
  return server ? [`//${server}/${share}`, `/${rest}`] : ['', path];
}
const joinShare = (share: string, path: string): string => (share && path === '/' ? share : share + path);

const areSame = (share: string, other: string): boolean => share.toLowerCase() === other.toLowerCase();

/** An absolute path in which there is nothing to resolve, as nearly all are. */
const isResolved = (path: string): boolean => /^(?:[A-Z]:)?(?:\/(?!\.\.?(?:\/|$))[^/\\:]+)+$/.test(path);

/**
 * Node.js's path functions, whose results have "/" on every system.
 *
 * Windows sends the user's login to whatever server it is to read a file from. So a path is on a server only if the first
 * of its parts is: users choose that one. The parts after it, which projects and other files name, can't leave its share.
 */
export function makePathFunctions(platform: string, workingFolder: string): typeof pathFunctions {
  const functions = makeSafeFunctions(platform, workingFolder);
  const { normalize, resolve } = functions;
  return {
    ...functions,
    // Previews look at the files of thousands of resources.
    normalize: (path) => (isResolved(path) ? path : normalize(path)),
    resolve(first = '', ...others) {
      const path = [first, ...others].join('/');
      return isResolved(first) && isResolved(path) ? path : resolve(first, ...others);
    },
  };
}

function makeSafeFunctions(platform: string, workingFolder: string): typeof pathFunctions {
  const { isAbsolute } = pathFunctions;
  const resolveLocally = (...parts: string[]): string => pathFunctions.resolve(workingFolder, ...parts);
  if (platform !== 'win32') return { ...pathFunctions, resolve: resolveLocally };

  const join = (first = '', ...others: string[]): string => {
    const [share, start] = splitShare(first);
    const path = pathFunctions.join(start, ...others.map((part) => part.replace(/^[/\\]+/, '/')));
    return joinShare(share, path);
  };
  const resolve = (first = '', ...others: string[]): string => {
    const [share, start] = splitShare(isAbsolute(first) ? first : join(workingFolder, first));
    if (!share) return resolveLocally(first, ...others);
    const parts = others.map((part) => {
      const [otherShare, path] = splitShare(part);
      return areSame(share, otherShare) ? path : part;
    });
    const path = pathFunctions.resolve(start, ...parts);
    return path.startsWith('/') ? joinShare(share, path) : path;
  };
  return {
    ...pathFunctions,
    join,
    resolve,
    normalize(path) {
      const [share, rest] = splitShare(path);
      return joinShare(share, pathFunctions.normalize(rest));
    },
    dirname(path) {
      const [share, rest] = splitShare(path);
      return joinShare(share, pathFunctions.dirname(rest));
    },
    /** Between two drives or shares, it is the whole path. */
    relative(from, to) {
      const [[share, start], [otherShare, end]] = [splitShare(from), splitShare(to)];
      return areSame(share, otherShare) ? pathFunctions.relative(start, end) : resolve(to);
    },
  };
}
