/*
 * Writes the examples of the guide into one project, plays it in a browser and compares the game's
 * state with what the guide promises. The scripts go in first, in the guide's order, because the
 * JSON example then edits the events they made.
 */
import { closeBrowser } from '@core/testing/openPage';
import { playProject } from '@core/testing/playProject';
import { afterAll, expect, it } from 'vitest';
import { callTool } from '../testing/callTool';
import { makeStageProject, writeEvents } from '../testing/writeEvents';
import { eventScriptGuide } from './eventScriptGuide';

afterAll(closeBrowser);

/**
 * The first group is the language of a fenced block and the second its body, which ends at the
 * next closing fence.
 */
const getExamples = (language: string) =>
  Array.from(eventScriptGuide.matchAll(/^```(\w+)\n(.*?)^```$/gms))
    .filter((match) => match[1] === language)
    .map((match) => match[2]!);

it('has examples that compile, and play as the guide says', async () => {
  const project = makeStageProject();
  for (const script of getExamples('eventscript'))
    expect(await writeEvents(project, { event_script: script })).toMatchObject({ success: true });
  for (const call of getExamples('json'))
    expect(await callTool(project, 'generate_events', JSON.parse(call))).toMatchObject({ success: true });

  const game = await playProject(project);
  try {
    // Total goes 35, 70, 140, as the loop tests before each doubling. Stage is still empty because
    // its event waits half a second.
    await game.run(1);
    // The two best coins and the bonuses make 35, which is doubled until it reaches 100.
    expect(await game.look(['Total', 'Stage', 'HasScored', 'Coin.x', 'Rock.angle'])).toEqual({
      Total: 140,
      Stage: '',
      HasScored: false,
      'Coin.x': [100, 200, 300, 500, 550, 600],
      'Rock.angle': [45],
    });

    await game.page.evaluate(
      `gamePage.game.getSceneStack().getCurrentScene().getObjects('Hero')[0].setY(100)`,
    );
    await game.page.keyboard.down('ArrowRight');
    await game.run(45);
    await game.page.keyboard.up('ArrowRight');
    await game.run(90);
    // The touched coin at x 100 is gone, and the edited event added ten times its Value. The Rock
    // at y 500 comes from the spawn timer.
    expect(await game.look(['Score', 'Stage', 'HasScored', 'Label.text', 'Coin.x', 'Rock.y'])).toEqual({
      Score: 10,
      Stage: 'playing',
      HasScored: true,
      'Label.text': ['Score: 10'],
      'Coin.x': [200, 300, 500, 550, 600],
      'Rock.y': [300, 500],
    });
    expect(game.messages).toEqual([]);
  } finally {
    // Closes the game even when an expectation fails.
    await game.close();
  }
});
