/*
 * Gathers the functions of the neighbouring modules into one object typed as `Games`, so that a
 * caller such as the browser test needs no module of its own for each.
 */
import { respond, search, summarize } from './conversation';
import { createProject } from './createProject';
import { apply } from './edits';
import type { Games } from './Games';
import { canEdit, propose, saveRevision } from './revisions';
import { layout } from './scenes';
import { describeNoResults, preview } from './sprites';
import { saveWorld } from './worlds';

export const games: Games = {
  respond,
  search,
  describeNoResults,
  preview,
  summarize,
  layout,
  apply,
  propose,
  canEdit,
  saveRevision,
  saveWorld,
  createProject,
};
