import type { Project } from '@core/library';
import { runInSlices } from '@foundation/async/timeSlices';
import { getExportCache } from '../edits/exportCache';

/** Stands for all that the browser keeps of scenes. */
let browserStore = {};

/** For an autosave that has failed: browsers without space can lose some, and each later one would fail for the same. */
export function forgetKeptScenes(): void {
  browserStore = {};
}

/**
 * Serializes a project to JSON without blocking the page, and without copying the scenes that have not changed since the last
 * time: the browser keeps them outside of the page.
 */
export const serializeChanges = async (project: Project): Promise<Blob> =>
  new Blob(
    await runInSlices(vn.saveInPieces(project, getExportCache(project), makeTextStore(), browserStore)),
  );

/** Browsers take more than twice as long to make blobs of strings. */
function makeTextStore(): (text: string) => Blob {
  const encoder = new TextEncoder();
  let buffer = new Uint8Array();
  return (text) => {
    const mostBytes = 3 * text.length;
    if (buffer.length < mostBytes) buffer = new Uint8Array(mostBytes);
    const { written } = encoder.encodeInto(text, buffer);
    return new Blob([buffer.subarray(0, written)]);
  };
}
