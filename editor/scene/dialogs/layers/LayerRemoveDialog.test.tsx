// @vitest-environment happy-dom
import { edit } from '@editor/project/edits/edit';
import { removeLayer } from '@editor/project/layerEdits';
import { act, screen } from '@testing-library/react';
import { renderWidget } from '@ui/testing/renderWidget';
import { expect, test, vi } from 'vitest';
import { SceneEditorContext } from '../../model/useSceneEditor';
import { addLayer, renameLayer } from '../../operations/layers';
import { makeTestEditor } from '../../testing/makeTestEditor';
import { LayerRemoveDialog } from './LayerRemoveDialog';

// Each row gives the change made to the chosen layer and the name of the layer where the instance
// must end up: the new name after a rename, the base layer's after a deletion.
test.each([
  ['renamed', 'Sky'],
  ['deleted', ''],
])(
  'what an agent puts on the layer meanwhile moves to the chosen one, though that is %s',
  async (change, heir) => {
    const { editor, instances, layout, read } = makeTestEditor([{}]);
    // Picked below by the name "Layer". The object is kept so that it can be renamed or removed
    // later.
    const chosen = addLayer(editor.target);
    const { user } = renderWidget(
      <SceneEditorContext value={editor}>
        <LayerRemoveDialog layer={layout.getLayers().getLayer('Top')} onClose={vi.fn()} />
      </SceneEditorContext>,
    );
    // Done after rendering, so the dialog has to notice the edit by itself to offer the select and
    // the "Move objects" button.
    act(() => edit(editor.instancesTarget, () => instances[0].setLayer('Top'), { origin: 'tool' }));
    await user.selectOptions(screen.getByRole('combobox'), 'Layer');
    // Falls between the choice and the click, so a name remembered from the moment of choosing
    // would be out of date.
    act(() => {
      if (change === 'renamed') renameLayer(editor.target, chosen, 'Sky');
      else removeLayer(editor.target, chosen, null, { origin: 'tool' });
    });
    await user.click(screen.getByRole('button', { name: 'Move objects' }));
    // Reads the instance's layer from the test editor, so it checks the outcome of the removal and
    // not what the dialog shows.
    expect(read('layer')).toEqual([[heir]]);
  },
);
