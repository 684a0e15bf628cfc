// @vitest-environment happy-dom
import '../testing/loadCore';
import { action, always } from '@core/testing/writeEvents';
import { ExtensionScopeContainers } from '@editor/project/scope/ExtensionScopeContainers';
import { unserializeFromJSObject } from '@editor/project/serialization/serialization';
import { type PreviewsState, PreviewsStateContext } from '@editor/workbench/usePreviews';
import { screen } from '@testing-library/react';
import { renderWidget } from '@ui/testing/renderWidget';
import type { ReactNode } from 'react';
import { expect, it, onTestFinished, vi } from 'vitest';
import { makeInstruction, makeTestScope } from '../testing/makeTestScope';
import type { ParameterFieldProps } from './ParameterFieldProps';
import { ParameterTypeRegistry } from './ParameterTypeRegistry';

const { project, layout, accessor } = makeTestScope();
const declare = (type: string, extraInfo = '') =>
  new vn.ParameterMetadata().setType(type).setExtraInfo(extraInfo);
const optional = (type: string, defaultValue: string, extraInfo = '') =>
  declare(type, extraInfo).setOptional().setDefaultValue(defaultValue);

function renderField(
  parameterMetadata: ReturnType<typeof declare>,
  props: Partial<ParameterFieldProps> = {},
) {
  const Field = ParameterTypeRegistry.getParameterComponent(parameterMetadata.getType(), parameterMetadata);
  const onChange = vi.fn();
  const common = { value: '', onChange, parameterMetadata, projectScopedContainersAccessor: accessor };
  return { onChange, ...renderWidget(<Field {...common} {...props} />) };
}
const getOptions = () => screen.getAllByRole<HTMLOptionElement>('option').filter(({ disabled }) => !disabled);

it.each([
  [declare('relationalOperator', 'time'), '<'],
  [declare('operator', 'boolean'), 'True'],
  [declare('stringWithSelector', '["a", "b"]'), '"a"'],
  [optional('stringWithSelector', '"b"', '["a", "b"]'), '"b"'],
  [declare('numberWithChoices', '[4, 8]'), '4'],
  [declare('easing'), '"linear"'],
  [declare('mouse'), undefined],
])('gives an empty field its default (%#)', (parameter, expected) => {
  expect(renderField(parameter).onChange.mock.lastCall?.[0]).toBe(expected);
});

it.each(['<=', '>=', '!='])('chooses a typed %s', async (operator) => {
  const { user, onChange } = renderField(declare('relationalOperator', 'number'), { value: '=' });
  await user.tab();
  await user.keyboard(operator);
  expect(onChange.mock.lastCall?.[0]).toBe(operator);
});

it('lists layers from the front, escapes their names, and keeps an expression as it is', async () => {
  const { user, onChange, unmount } = renderField(declare('layer'), { value: '""' });
  expect(getOptions().map(({ text }) => text)).toEqual(['Say "hi"', 'Base layer']);
  await user.selectOptions(screen.getByRole('combobox'), 'Say "hi"');
  expect(onChange).toHaveBeenLastCalledWith('"Say \\"hi\\""');
  unmount();
  renderField(declare('layer'), { value: '"Level" + Score' });
  expect(screen.getByRole<HTMLTextAreaElement>('textbox').value).toBe('"Level" + Score');
});

it('lists the properties of the effect, on the layer, that the parameters before it name', () => {
  layout
    .getLayers()
    .getLayer('Say "hi"')
    .getEffects()
    .insertNewEffect('Fog', 0)
    .setEffectType('Scene3D::LinearFog');
  const instruction = makeInstruction('', '"Say \\"hi\\""', '"Fog"', '');
  renderField(declare('layerEffectParameterName'), { instruction, parameterIndex: 2 });
  expect(getOptions().map(({ text }) => text)).toContain('color');
});

it('stores a typed key name as a text', async () => {
  const { user, onChange } = renderField(declare('keyboardKey'));
  await user.type(screen.getByRole('combobox'), 'space{Enter}');
  expect(onChange).toHaveBeenLastCalledWith('"Space"');
});

it.each([
  ['"sp', '"SpawnScore"'],
  ['awn', '"SpawnScore"'],
  ['Score', 'Score'],
])('offers the timers that other events use, but not in place of a variable: %s', async (typed, expected) => {
  unserializeFromJSObject(layout.getEvents(), [always(action('ResetTimer', '"SpawnScore"'))]);
  const { user, onChange } = renderField(declare('identifier', 'sceneTimer'));
  await user.type(screen.getByRole('textbox'), `${typed}{Enter}`);
  expect(onChange).toHaveBeenLastCalledWith(expected);
});

it("completes a function's parameters only where they can be used", async () => {
  const eventsFunctionsExtension = project.insertNewEventsFunctionsExtension('Tools', 0);
  const eventsFunction = eventsFunctionsExtension.getEventsFunctions().insertNewEventsFunction('Hit', 0);
  eventsFunction.getParameters().addNewParameter('Damage').setType('expression');
  const scope = { project, eventsFunctionsExtension, eventsFunction };
  const props = {
    projectScopedContainersAccessor: new ExtensionScopeContainers().makeAccessor(scope),
    editEventsFunctionParameter: () => {},
  };
  const getRows = async (type: string) => {
    const { user, unmount } = renderField(declare(type), props);
    await user.type(screen.getByRole('textbox'), 'Damage');
    const rows = getOptions().map(({ textContent }) => textContent);
    unmount();
    return rows;
  };
  expect(await getRows('variableOrPropertyOrParameter')).toEqual(['Damage', 'Edit parameters...']);
  expect(await getRows('variable')).toEqual(['Add variable...']);
});

it.each<[string, Partial<ParameterFieldProps>]>([
  ['string', { newVariableType: 'string' }],
  ['number', { instruction: makeInstruction('ReadNumberFromStorage') }],
  ['string', { instruction: makeInstruction('ReadStringFromStorage') }],
])('takes over a variable that is created as a %s, and renamed in one go', async (type, props) => {
  // Without a layout, the rows of the dialog would count as scrolled out of view.
  const box = vi
    .spyOn(Element.prototype, 'getBoundingClientRect')
    .mockReturnValue(new DOMRect(0, 0, 800, 700));
  onTestFinished(() => box.mockRestore());
  const previews = { hotReloadPreviewButtonProps: {} } as PreviewsState;
  const onChange = vi.fn();
  const Field = ParameterTypeRegistry.getParameterComponent('variable', declare('variable'));
  const { user } = renderWidget(
    <PreviewsStateContext value={previews}>
      <Field
        value="Lihgt"
        onChange={onChange}
        parameterMetadata={declare('variable')}
        projectScopedContainersAccessor={accessor}
        {...props}
      />
    </PreviewsStateContext>,
  );
  await user.click(screen.getByRole('textbox'));
  await user.click(screen.getByRole('option', { name: 'Add variable...' }));
  await user.keyboard('Eaten');
  await user.click(screen.getByRole('button', { name: 'Apply' }));
  expect(onChange).toHaveBeenLastCalledWith('Eaten');
  expect(vn.Variable.typeAsString(layout.getVariables().get('Eaten').getType())).toBe(type);
  layout.getVariables().remove('Eaten');
});

const InBrackets = ({ children }: { children: ReactNode }) => <>[{children}]</>;

it.each([
  [declare('operator', 'string'), '+', true, 'add'],
  [declare('relationalOperator', 'number'), 'contains', false, '[Choose an operator]'],
  [declare('relationalOperator', 'number'), '>=', true, '≥'],
  [optional('yesorno', 'yes'), '', true, 'yes'],
  [declare('forceMultiplier'), '0.5', true, 'a (multiplier: 0.5)'],
  [declare('keyboardKey'), '"Spaec"', true, '["Spaec"]'],
  [declare('keyboardKey'), 'ToString(Score)', true, 'ToString(Score)'],
  [declare('easing'), '"Gone"', true, '["Gone"]'],
  [declare('objectList'), 'Nobody', false, '[Nobody]'],
  [declare('variable'), '', false, '?'],
  [declare('number'), '1 + Score', true, '1 + Score'],
  [optional('number', '1'), '', true, '1'],
  [optional('string', ''), '', true, '\u00a0'],
  [declare('constructor'), 'x', true, 'x'],
])('draws a value in a sentence (%#)', (parameterMetadata, value, expressionIsValid, expected) => {
  const { container } = renderWidget(
    ParameterTypeRegistry.renderInlineParameter({
      value,
      expression: makeInstruction('', value).getParameter(0),
      parameterMetadata,
      expressionIsValid,
      hasDeprecationWarning: false,
      useAssignmentOperators: false,
      renderObjectThumbnail: () => null,
      InvalidParameterValue: InBrackets,
      DeprecatedParameterValue: InBrackets,
      MissingParameterValue: () => '?',
      highlightedSearchText: 'sco',
      projectScopedContainersAccessor: accessor,
      projectScopedContainers: accessor.get(),
    }),
  );
  expect(container.textContent).toBe(expected);
});
