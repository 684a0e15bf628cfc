/*
 * Runs one turn of the panel's conversation. The user's words become a prompt, the model's reply
 * is read as an action, and that action leads to a search, an edit, an undo, an answer or a new
 * design. Results, plan, pending edit and history all live on the conversation that is passed in,
 * so a later turn builds on what an earlier one left there. Abort checks stand between slow steps
 * and the assignments that follow them, and the history grows last, so a turn that throws isn't
 * recorded.
 */
import { draft } from './draft';
import type {
  Conversation,
  DesignPlan,
  EditChange,
  GameResult,
  Games,
  SpriteAsset,
  TurnOptions,
  TurnResult,
} from './Games';
import { readReply, writePrompt } from './prompt';
import { isShown, propose } from './revisions';
import {
  describeMissing,
  describeNoResults,
  describeStandIns,
  findThing,
  onlineAsset,
  preview,
  searchCatalog,
} from './sprites';
import { text, type Values } from './values';
import { buildWorld } from './worlds';

const longestIdea = 3000;
const longestAnswer = 3200;
const longestHistory = 12;
/** One more than a proposal takes, so that too many are refused and not cut. */
const mostChanges = 41;
const mostSprites = 4;

export const search: Games['search'] = async ({ root }, query, emoji, online, signal) => {
  // The emoji is preferred to the words for the web. Its image, if there is one, comes before
  // those of the catalogue.
  const found = online ? await onlineAsset(emoji || query, signal) : null;
  return [...(found ? [found] : []), ...searchCatalog(root, query)];
};

/**
 * The changes of a reply. In place of images it has words to search for: objects whose image isn't found keep the one that
 * they have.
 */
async function readChanges(
  conversation: Conversation,
  reply: Values,
  online: boolean,
  signal: AbortSignal,
): Promise<{ changes: EditChange[]; missing: string[] }> {
  const changes = Array.isArray(reply['changes']) ? reply['changes'].slice(0, mostChanges) : [];
  const read: EditChange[] = [];
  const missing: string[] = [];
  let sprites = 0;
  for (const change of changes) {
    // Other changes pass through unchecked, even values that aren't objects: `apply` checks them
    // later.
    if (change?.op !== 'sprite') {
      read.push(change);
      continue;
    }
    // Counts wishes, not images found: the fifth sprite change throws even if the first four had
    // no image.
    if (++sprites > mostSprites) throw new Error('Choose up to four sprites.');
    const { object, scene } = change;
    const query = text(change['search'], 100);
    const emoji = text(change['emoji'], 100);
    // Stretched over the whole scene, no single thing looks like a landscape.
    const asset = /backdrop|background/i.test(String(object))
      ? undefined
      : (online && (await onlineAsset(emoji || query, signal))) || findThing(conversation.root, query);
    // What comes closest in the catalogue can be the very image that the user wants to be rid of.
    const isSame = asset !== undefined && !asset.url && (await isShown(conversation, change, asset));
    // Built anew, so anything else that the model wrote into a sprite change is dropped.
    if (asset && !isSame) read.push({ op: 'sprite', object, scene, asset });
    else {
      // The words may name only what stands in for the thing, which the emoji then shows.
      const wanted = (isSame && emoji) || query.split(',')[0] || emoji;
      // A search for "cat, animal" is reported as "cat", unless the image found is the one already
      // shown and there is an emoji to name it.
      missing.push(`${wanted} (${text(object, 64)} stays as it is)`);
    }
  }
  return { changes: read, missing };
}

const searchFor = (
  conversation: Conversation,
  wish: Values,
  online: boolean,
  signal: AbortSignal,
): Promise<SpriteAsset[]> =>
  search(conversation, text(wish['search'], 100), text(wish['emoji'], 100), online, signal);

async function create(
  conversation: Conversation,
  design: Values,
  online: boolean,
  signal: AbortSignal,
): Promise<Partial<TurnResult>> {
  if (conversation.project)
    throw new Error('To create a separate game, open Connect your AI from the start screen.');
  const { mode, sky, items, foes } = design;
  conversation.progress({ message: 'Placing objects…', draft: { mode, sky, items, foes } });
  const isWorld = mode === 'driving3d' || mode === 'arena3d';
  const plan = isWorld
    ? buildWorld(conversation.root, design)
    : await draft(conversation.root, design, online, signal);
  // A cancelled design must not replace the plan that is already there.
  signal.throwIfAborted();
  conversation.plan = plan;
  return summarize(plan);
}

export const summarize = (plan: DesignPlan): GameResult => ({
  title: plan.title,
  ...(plan.world && { lighting: plan.lighting }),
  rules: plan.rules,
  sprites: plan.sprites.map(preview),
});

export async function respond(
  conversation: Conversation,
  options: TurnOptions,
  signal: AbortSignal,
): Promise<TurnResult> {
  const { idea, online, provider, ask } = options;
  // Blanks count towards the length, but blanks alone are refused.
  if (typeof idea !== 'string' || !idea.trim() || idea.length > longestIdea)
    throw new Error('Describe your game in 1–3000 characters.');
  conversation.progress({ message: `Designing with ${provider}…` });
  const reply = readReply(await ask(writePrompt(conversation, options), signal));
  signal.throwIfAborted();
  const { action } = reply;
  conversation.progress({ message: action === 'edit' ? 'Updating the scene…' : 'Preparing the result…' });

  const answers = [reply['answer'], reply['summary'], (reply['game'] as Values | undefined)?.['summary']];
  // Takes the first text that isn't blank: the answer, then the summary, then the summary inside
  // `game`.
  const answer = answers.map((value) => (typeof value === 'string' ? value.trim() : '')).find(Boolean) ?? '';
  const result: TurnResult = { answer: answer.slice(0, longestAnswer) };
  if (action === 'search') {
    const results = await searchFor(conversation, reply, online, signal);
    signal.throwIfAborted();
    // Assigned after the abort check, so a cancelled search keeps the earlier results.
    conversation.results = results;
    result.results = results.map(preview);
    const advice = results.length > 0 ? '' : describeNoResults(conversation.root, text(reply['search'], 100));
    result.answer = [result.answer, advice].filter(Boolean).join('\n');
  } else if (action === 'edit') {
    const { changes, missing } = await readChanges(conversation, reply, online, signal);
    signal.throwIfAborted();
    // The proposal replaces the pending edit, so the waiting changes go in again, ahead of the new
    // ones: three waiting and two new make five. If images were missing and no change is left, the
    // pending edit stays untouched.
    if (changes.length > 0 || missing.length === 0)
      Object.assign(result, await propose(conversation, [...(conversation.edit?.changes ?? []), ...changes]));
    // The model has answered before anybody looked for its images.
    result.answer = [result.answer, describeMissing(missing)].filter(Boolean).join('\n');
  } else if (action === 'undo') {
    // A pending edit or an unwritten plan can be taken back too, even without an earlier version.
    if (!conversation.canUndo && !conversation.edit && !conversation.plan)
      throw new Error('There is no version before this one here. Look for it among your games.');
    result.undo = true;
  } else if (action === 'answer') {
    if (reply['toAssistant'] === true) result.isForAssistant = true;
    else if (reply['keepIdea'] === true) result.keepsIdea = true;
  } else {
    // Any other action, or none, counts as a design. `create` throws if a project is open;
    // otherwise it sets the plan that is read next.
    Object.assign(result, await create(conversation, reply, online, signal));
    const { summary = '', sprites = [] } = conversation.plan ?? {};
    result.answer = [result.answer || summary, describeStandIns(sprites)].filter(Boolean).join('\n');
  }
  // Keeps the latest twelve turns in a new array. `changes` is undefined unless the turn proposed
  // an edit.
  conversation.history = [
    ...conversation.history,
    { user: idea, reply: result.answer, changes: result.notes },
  ].slice(-longestHistory);
  return result;
}
