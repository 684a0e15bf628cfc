/** How to write the script of a gameplay test, for agents. Markdown. */
import type { PlatformExtension } from '@core/library';

/**
 * Nothing here derives the names, defaults and rates in this text from the harness, so a change
 * there has to be repeated by hand. Backticks are escaped because the text is a template literal.
 * Its final line break matters: with the one that follows it in `getGameplayHarnessGuide`, it
 * makes the blank line before the added heading.
 */
const harnessGuide = `# Gameplay test harness

The source of a test is the body of an async JavaScript function. It plays the game through \`harness\`.
Each test starts a fresh game on the first scene, with empty storage and seeded random numbers.
Time only passes while the script awaits frames: 60 frames are one second of the game.

\`\`\`js
harness.pressKey('Right');
const isCollected = await harness.playUntil(() => harness.getVariable('Score').getAsNumber() > 0, 10);
harness.assert(isCollected, 'Walking right collects a coin');
\`\`\`

## Time

- \`await harness.playFrames(count = 1)\`, \`await harness.playSeconds(seconds)\`
- \`await harness.playUntil(condition, mostSeconds = 10)\`: returns whether the condition became true in time.

## Input

Keys have the names that they have in events: 'Left', 'Space', 'A'. Positions are pixels of the game's screen.

- \`harness.pressKey(name)\`, \`harness.releaseKey(name)\`, \`await harness.holdKey(name, seconds)\`
- \`harness.moveMouse(x, y)\`, \`harness.pressMouse(button = 0)\`, \`harness.releaseMouse(button = 0)\`
- \`await harness.click(x, y)\`, \`await harness.clickObject(object)\`

## State

- \`harness.getScene()\`, \`harness.getSceneName()\`, \`await harness.goToScene(name)\`
- \`harness.getObjects(name)\`: the instances. \`harness.getObject(name)\`: the first one; throws without any.
  They are the game's own objects: \`getX()\`, \`setPosition(x, y)\`, \`getVariables().get(name)\`, \`getBehavior(name)\`,
  \`getText()\` of a text, and all else that JavaScript events can call.
- \`harness.getVariable(name)\`: of the scene, else global. Read it with \`getAsNumber()\`, \`getAsString()\`, \`getAsBoolean()\`.
- \`harness.inspect(object)\`: position, size, \`variables\`, and the answers of the object's conditions and expressions
  that take no parameter. Those of its behaviors are in \`behaviors\`, by behavior name.

## Checks and output

- \`harness.assert(isTrue, message)\`: a false assertion fails the test, and the script goes on. A
  function without its \`()\`, a promise, a variable or a list is an error, since it is always true: compare its value.
- \`harness.log(value)\`: adds to the event log, of an object what \`inspect\` tells. \`console.log\` is recorded too.
- \`harness.reportState()\`: the result of a test that passes then has \`finalState\` too. Others always have it, with the
  objects that the script names.
- \`await harness.takeScreenshot(label)\`: when screenshots are on. A test that doesn't pass takes one at its end.

## Reliable tests

- Await every call that plays frames. Never wait with timers: the game stands still meanwhile.
- Prefer \`playUntil\` to a fixed duration, and compare positions with a tolerance.
- Look objects up again after the scene has changed.
- An error of the script or of the game's events ends with the status "error". Errors and failed assertions give their line.
`;

/**
 * Gives an extension one heading, however many helpers it has, followed by their guides in the
 * order of the list.
 */
function describeHelpers(extension: PlatformExtension): string {
  // Headings of level two or deeper move down by one: `## Driving` becomes `### Driving`, and `###
  // Keys` becomes `#### Keys`. The lookahead wants a space after the last `#`, so `##Driving`
  // stays as it is, and so does `# Title`. Trimming leaves the blank lines between the parts to
  // the `join` below.
  const guides = extension.gameplayTestHelpers.map(({ guide }) =>
    guide.trim().replace(/^##(?=#* )/gm, '###'),
  );
  return [`### ${extension.getFullName()} (\`${extension.getName()}\`)`, ...guides].join('\n\n');
}

export function getGameplayHarnessGuide(extensions: Iterable<PlatformExtension>): string {
  // Extensions without helpers have to go first, as `describeHelpers` would still give them a
  // heading with nothing below it. The others keep the order in which they came.
  const sections = [...extensions].filter((each) => each.gameplayTestHelpers.length > 0).map(describeHelpers);
  // Without this, the guide would end with a heading and an introduction to an empty list.
  if (sections.length === 0) return harnessGuide;
  return `${harnessGuide}
## Helpers added by extensions

Only in the projects using these extensions:

${sections.join('\n\n')}
`;
}
