/*
 * Builds event lists from plain objects and checks their rendering as text: once against a full
 * snapshot that fixes the exact lines and indentation, once with failures forced in an action, in
 * an event and in the whole sheet. Both tests share the global `vn`, whose `getTranslation` the
 * first one replaces and then resets. `makeEvents` returns the shape that the renderer takes, so
 * its result can be passed straight on.
 */
import { createCoreLibrary } from '@core/initialize';
import { action, condition, event, join, not, otherwise, when } from '@core/testing/writeEvents';
import { expect, it, vi } from 'vitest';
import { unserializeFromJSObject } from '../serialization/serialization';
import { eventsTextRenderingFailedMessage, renderEventsAsTextWithErrors } from './eventsAsText';

globalThis.vn = createCoreLibrary();

function makeEvents(events: unknown[]) {
  const eventsList = new vn.EventsList();
  unserializeFromJSObject(eventsList, events);
  return { eventsList };
}

it('renders every kind of event in the fixed format, untranslated', () => {
  const translate = (text: string) => `fr:${text}`;
  // Core texts would start with `fr:` if rendering used this function, so their plain English form
  // in the snapshot shows that it was swapped out.
  vn.getTranslation = translate;
  const { text, renderingErrors } = renderEventsAsTextWithErrors(
    makeEvents([
      when(
        [not(join('Or'))],
        [action('Delete', 'Coin')],
        event('comment', [], [], { comment: `a\n${'b'.repeat(399)}` }),
      ),
      { ...when([], [], otherwise([], [])), disabled: true },
      {
        ...otherwise([condition('BuiltinCommonInstructions::Once')], []),
        variables: [{ name: 'N', type: 'number', value: 2 }],
      },
      event('forEach', [], [], { object: 'Coin', orderBy: 'Coin.X()', order: 'desc', limit: '3' }),
      event('forEachChildVariable', [], []),
      event('while', [], []),
      event('jsCode', [], []),
    ]),
  );
  // Rendering replaces the translation function while it runs and must put the caller's one back.
  expect(vn.getTranslation).toBe(translate);
  vn.getTranslation = undefined;
  expect(renderingErrors).toEqual([]);
  // The comment has 2 + 399 = 401 characters and the limit is 400, so `a`, the line break and 398
  // `b` stay and 1 is cut. Event 2 names event 0 in `else-of` because the disabled event 1 between
  // them is skipped.
  expect(text.replace('b'.repeat(398), '…')).toMatchInlineSnapshot(`
    "<event-0>
     Conditions:
     - (inverted) At least one of these conditions is true:
       (no conditions)
     Actions:
     - Delete Coin
     Sub-events:
      <event-0.0 type="comment">
       a
    …[cut - 1 more characters]
      </event-0.0>
    </event-0>
    <event-1 disabled="true">
     Conditions:
     (no conditions)
     Actions:
     (no actions)
     Sub-events:
      <event-1.0 disabled-because-of-ancestor="true">
       ~~Else~~ (Else is ignored because not following a standard event)

       Conditions:
       (no conditions)
       Actions:
       (no actions)
      </event-1.0>
    </event-1>
    <event-2 else-of="event-0">
     Else if
     - Declare local variable "N" of type "number" with value \`2\`

     Conditions:
     - Trigger once
     Actions:
     (no actions)
    </event-2>
    <event-3 type="for-each">
     Repeat these separately for each instance of Coin ordered by \`Coin.X()\` (descending) limit: \`3\`:
     Conditions:
      (no conditions)
     Actions:
      (no actions)
    </event-3>
    <event-4 type="for-each-child-variable">
     For each child in \`(no variable chosen yet)\`, store the child in variable \`(ignored)\`, the child name in \`(ignored)\` and do:
     Conditions:
      (no conditions)
     Actions:
      (no actions)
    </event-4>
    <event-5 type="while">
     While these conditions are true:
      (no conditions)
     Then do:
     Conditions:
      (no conditions)
     Actions:
      (no actions)
    </event-5>
    <event-6>
     (This event is unknown/unsupported - ignored)
    </event-6>"
  `);
});

it('confines a failure to the smallest part that it can', () => {
  const events = makeEvents([when([], [action('Delete', 'Coin')]), event('link', [], [])]);
  const fail = () => {
    throw new Error('Broken');
  };
  // Fails a single call. The Delete action is the only instruction in these events, so it is the
  // one that gets hit.
  vi.spyOn(vn.InstructionSentenceFormatter.get(), 'getFullText').mockImplementationOnce(fail);
  // The spy sits on the object returned here, so it only works if the renderer's own `asLinkEvent`
  // call gets that same object.
  vi.spyOn(vn.asLinkEvent(events.eventsList.getEventAt(1)), 'getTarget').mockImplementationOnce(fail);
  const { text, renderingErrors } = renderEventsAsTextWithErrors(events);
  expect(text).toContain(' - (this action could not be rendered)\n');
  expect(text).toContain(' (This event could not be rendered: Broken)\n</event-1>');
  expect(renderingErrors.map(({ path }) => path)).toEqual(['0 > action 0 (Delete)', '1']);

  vi.spyOn(console, 'error').mockImplementationOnce(() => {});
  // Reading a deleted list fails outside the handling of single events, so the whole text is
  // replaced.
  events.eventsList.delete();
  expect(renderEventsAsTextWithErrors(events).text).toBe(eventsTextRenderingFailedMessage);
});
