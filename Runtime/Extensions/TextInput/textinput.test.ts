/*
 * Plays a scene in which a custom object contains a text input, and records once per frame, after
 * the events, whether the input counts as submitted.
 */
import { expect, test } from 'vitest';
import { CustomRuntimeObject } from '../../objects/custom/CustomRuntimeObject';
import { registerObject } from '../../registry';
import { playScene } from '../../testing/playScene';
import type { TextInputRuntimeObject } from './textinputruntimeobject';
import './textinputruntimeobject';

test('the custom object that a text input is in sees for one frame that it was submitted', async () => {
  const seen: boolean[] = [];
  const getField = (chat: CustomRuntimeObject) =>
    chat.children.getObjects('Field')[0] as TextInputRuntimeObject;
  registerObject(
    'Ui::Chat',
    class extends CustomRuntimeObject {
      protected override doStepPostEvents(): void {
        seen.push(getField(this).isSubmitted());
      }
    },
  );
  const defaultVariant = {
    objects: [{ name: 'Field', type: 'TextInput::TextInputObject' }],
    layers: [{ name: '' }],
    instances: [{ name: 'Field' }],
  };
  const { scene, run } = await playScene([{ name: 'Chat', type: 'Ui::Chat' }], [{ name: 'Chat' }], {
    data: {
      eventsFunctionsExtensions: [{ name: 'Ui', eventsBasedObjects: [{ name: 'Chat', defaultVariant }] }],
    },
  });
  run(1);
  // Submitted between two frames: the frame before has recorded false, the next one sees true, and
  // the one after that false again, so the flag lasts for a single frame.
  getField(scene.getObjects('Chat')[0] as CustomRuntimeObject).submit();
  run(2);
  expect(seen).toEqual([false, true, false]);
});
