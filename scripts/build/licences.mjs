/** The notices of the packages in what is built. Whoever passes that on has to pass them on, too. */
import { mkdirSync, readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';

/** @import { Plugin } from 'rolldown' */
/** @typedef {{ terms: string, ids: Set<string>, holders: string[] }} Licence */

/**
 * Software that packages contain without its notice.
 * @type {Record<string, { notice: string, id: string }[]>}
 */
const contained = {
  'box2d-wasm': [{ notice: 'Box2D\n\nCopyright (c) 2019 Erin Catto', id: 'MIT' }],
  three: [
    { notice: 'meshoptimizer\n\nCopyright (c) 2016-2026 Arseny Kapoulkine', id: 'MIT' },
    { notice: 'Draco\n\nCopyright The Draco Authors.', id: 'Apache-2.0' },
  ],
};

/**
 * Most licences differ only in who holds the copyright, so each text is written once, below all packages that it is for.
 * @param {Iterable<string>} folders of packages
 */
function listNotices(folders) {
  /** @type {Map<string, Licence>} */
  const licences = new Map();
  /** @type {{ notice: string, id: string }[]} */
  const withoutText = [];
  for (const folder of [...folders].sort()) {
    const { name, license: id, author } = JSON.parse(readFileSync(join(folder, 'package.json'), 'utf8'));
    withoutText.push(...(contained[name] ?? []));
    const files = readdirSync(folder).filter((entry) => /^(licen[cs]e|thirdpartynotices)/i.test(entry));
    if (files.length === 0)
      withoutText.push({ notice: `${name}\n\nCopyright ${author?.name ?? author ?? 'its authors'}`, id });
    for (const entry of files) {
      const text = readFileSync(join(folder, entry), 'utf8').trim();
      const start = Math.max(0, text.search(/^(Permission is hereby granted| *Apache License$)/m));
      // An appendix tells authors how to apply the licence, and each may have filled it in.
      const [terms = ''] = text.slice(start).split(/(?<=END OF TERMS AND CONDITIONS)/);
      const key = terms.replace(/[^\w]+/g, ' ').trim();
      const licence = licences.get(key) ?? { terms, ids: new Set(), holders: [] };
      licence.ids.add(id);
      licence.holders.push(`${name}\n\n${text.slice(0, start)}`.trim());
      licences.set(key, licence);
    }
  }
  const mostUsedFirst = [...licences.values()].sort(
    (one, other) => other.holders.length - one.holders.length,
  );
  for (const { notice, id } of withoutText) {
    const licence = mostUsedFirst.find(({ ids }) => ids.has(id));
    if (!licence) throw new Error(`No package has the text of the licence ${id}, for ${notice}`);
    licence.holders.push(notice);
  }
  return mostUsedFirst.map(({ terms, holders }) => [...holders, terms].join('\n\n'));
}

/** Collects the packages of one or more bundles. */
export function collectPackages() {
  /** @type {Set<string>} */
  const folders = new Set();
  return {
    /** @type {Plugin} */
    plugin: {
      name: 'collect-packages',
      moduleParsed({ id }) {
        const [, folder] = /^\0?(.*[\\/]node_modules[\\/](?:@[^\\/]+[\\/])?[^\\/]+)[\\/]/.exec(id) ?? [];
        if (folder) folders.add(folder);
      },
    },
    /**
     * @param {string} file
     * @param {string} introduction
     * @param {(folder: string) => boolean} [isWanted]
     */
    writeNotices(file, introduction, isWanted = () => true) {
      const notices = listNotices([...folders].filter(isWanted));
      mkdirSync(dirname(file), { recursive: true });
      writeFileSync(file, `${[introduction, ...notices].join(`\n\n${'-'.repeat(80)}\n\n`)}\n`);
    },
  };
}

/**
 * For the bundles of a page: writes the notices beside it.
 * @param {string} file
 */
export function addNotices(file) {
  const { plugin, writeNotices } = collectPackages();
  return {
    ...plugin,
    writeBundle: () => writeNotices(file, 'This part of Kelvaro contains the following software.'),
  };
}
