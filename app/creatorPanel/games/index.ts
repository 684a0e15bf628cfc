import { respond, search, summarize } from './conversation';
import { createProject } from './createProject';
import { apply } from './edits';
import type { Games } from './Games';
import { canEdit, propose, saveRevision } from './revisions';
import { layout } from './scenes';
import { preview } from './sprites';
import { saveWorld } from './worlds';

export const games: Games = {
  respond,
  search,
  preview,
  summarize,
  layout,
  apply,
  propose,
  canEdit,
  saveRevision,
  saveWorld: async (workspace, plan) => saveWorld(workspace, plan),
  createProject: async (root, workspace, plan) => createProject(root, workspace, plan),
};
