// @vitest-environment happy-dom
/** Walks everything that is loaded: it can be found by its name, inserted with its defaults and edited. */
import './testing/loadCore';
import type { ParameterMetadata } from '@core/library';
import { getInstructionMetadata } from '@editor/project/events/getInstructionMetadata';
import { act } from '@testing-library/react';
import { renderWidget } from '@ui/testing/renderWidget';
import { afterEach, expect, it, vi } from 'vitest';
import type { CatalogueEntry } from './catalogue/CatalogueEntry';
import { enumerateAllExpressions } from './catalogue/enumerateExpressions';
import { enumerateAllInstructions } from './catalogue/enumerateInstructions';
import { makeCatalogueSearch } from './catalogue/searchCatalogue';
import { getExpressionPlace, validateExpression } from './expressions/internal/analyzeExpression';
import { formatExpressionCall } from './expressions/internal/insertInExpression';
import { InstructionParametersEditor } from './internal/InstructionParametersEditor';
import { ParameterFields } from './parameters/internal/ParameterFields';
import { ParameterTypeRegistry, parameterFieldsByType } from './parameters/ParameterTypeRegistry';
import { getParameters } from './parameters/parameterLookups';
import { makeInstruction, makeTestScope } from './testing/makeTestScope';
import { WithoutResourceSources } from './testing/WithoutResourceSources';

const { project, layout, accessor } = makeTestScope();
layout.getVariables().insertNew('List', 0).castTo('array');
const consoleError = vi.spyOn(console, 'error');
afterEach(() => expect(consoleError.mock.calls).toEqual([]));

/** Makes an object of the type, and with the behaviors, that the parameters from `index` on ask for. */
function makeObjectFor(parameters: ParameterMetadata[], index: number): string {
  const objects = layout.getObjects();
  const name = `Object${objects.getObjectsCount()}`;
  const object = objects.insertNewObject(project, parameters[index]!.getExtraInfo() || 'Sprite', name, 0);
  object.getVariables().insertNew('List', 0).castTo('array');
  for (const [at, parameter] of parameters.entries())
    if (at > index && parameter.getType() === 'behavior')
      object.addNewBehavior(
        project,
        parameter.getExtraInfo() || 'DestroyOutsideBehavior::DestroyOutside',
        `Behavior${at}`,
      );
  return name;
}

/** What a user would enter where the editor has no default. */
function fillIn(parameters: ParameterMetadata[]): string[] {
  return parameters.map((parameter, index) => {
    const type = parameter.getValueTypeMetadata();
    if (type.isObject()) return makeObjectFor(parameters, index);
    if (type.isBehavior()) return `Behavior${index}`;
    const hasDefault = ['layer', 'forceMultiplier', 'stringWithSelector', 'numberWithChoices', 'easing'];
    if (parameter.isCodeOnly() || parameter.isOptional() || hasDefault.includes(type.getName())) return '';
    if (type.isVariable()) return parameter.getExtraInfo() === 'collection' ? 'List' : 'List[0]';
    if (type.getName() === 'sceneName') return '"Level"';
    if (type.getName() === 'externalLayoutName') return '"Part" + ""';
    return type.isNumber() ? '1' : type.isString() ? '"a"' : '';
  });
}

function findProblemsOfEntries(entries: CatalogueEntry[]): string[] {
  const search = makeCatalogueSearch(entries);
  return entries.flatMap((entry) => [
    ...(search(entry.displayedName).slice(0, 20).includes(entry) ? [] : [`${entry.type} is not found`]),
    ...getParameters(entry.metadata)
      .filter((parameter) => !parameter.isCodeOnly())
      .filter(
        (parameter) =>
          ParameterTypeRegistry.getParameterComponent(parameter.getType(), parameter) ===
          parameterFieldsByType.default,
      )
      .map((parameter) => `${entry.type} has no field for "${parameter.getType()}"`),
  ]);
}

const timeout = 600_000;

it.each([
  ['condition', true],
  ['action', false],
])('edits every %s', { timeout }, async (_kind, isCondition) => {
  const entries = enumerateAllInstructions(isCondition, project);
  expect(entries.length).toBeGreaterThan(200);
  const problems = findProblemsOfEntries(entries);
  const { rerender, container } = renderWidget(null);
  for (const { type, metadata } of entries) {
    const instruction = makeInstruction(type, ...fillIn(getParameters(metadata)));
    await act(async () =>
      rerender(
        <WithoutResourceSources key={type}>
          <InstructionParametersEditor
            instruction={instruction}
            isCondition={isCondition}
            projectScopedContainersAccessor={accessor}
            objectName={null}
            focusToken={null}
            hasChanged={{ current: false }}
            openInstructionOrExpression={() => {}}
          />
        </WithoutResourceSources>,
      ),
    );
    if (!container.textContent.includes(metadata.getDescription())) problems.push(`${type} is not shown`);
    const shownMetadata = getInstructionMetadata(instruction.getType(), isCondition);
    for (const [index, parameter] of getParameters(shownMetadata).entries()) {
      const { isParameterValid } = vn.InstructionValidator;
      const isValid = isParameterValid(
        vn.JsPlatform.get(),
        accessor.get(),
        instruction,
        shownMetadata,
        index,
      );
      if (!isValid && !parameter.getValueTypeMetadata().isResource())
        problems.push(`${type} has an invalid "${parameter.getType()}": ${instruction.parameters[index]}`);
    }
    removeMadeObjects();
  }
  expect(problems).toEqual([]);
});

it('inserts every expression', { timeout }, async () => {
  const entries = enumerateAllExpressions('string', project);
  expect(entries.length).toBeGreaterThan(200);
  const problems = findProblemsOfEntries(entries);
  const { rerender } = renderWidget(null);
  for (const entry of entries) {
    const parameters = getParameters(entry.metadata);
    const values = fillIn(parameters);
    await act(async () =>
      rerender(
        <WithoutResourceSources key={entries.indexOf(entry)}>
          <ParameterFields
            parameters={parameters}
            values={values}
            onChange={(index, value) => values.splice(index, 1, value)}
            focusToken={null}
            expressionMetadata={entry.metadata}
            expressionArguments={values}
            projectScopedContainersAccessor={accessor}
          />
        </WithoutResourceSources>,
      ),
    );
    const call = formatExpressionCall(entry, values);
    const field = { value: call, onChange() {}, projectScopedContainersAccessor: accessor };
    const { errorText } = validateExpression(call, getExpressionPlace(field, entry.metadata.getReturnType()));
    const needsResource = parameters.some((parameter) => parameter.getValueTypeMetadata().isResource());
    if (errorText && !needsResource) problems.push(`${call}: ${errorText}`);
    removeMadeObjects();
  }
  expect(problems).toEqual([]);
});

function removeMadeObjects() {
  const objects = layout.getObjects();
  while (objects.getObjectsCount() > 2) objects.removeObject(objects.getObjectAt(0).getName());
}
