// @vitest-environment happy-dom
import { createCoreLibrary } from '@core/initialize';
import { cleanup, render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { afterEach, describe, expect, it, vi } from 'vitest';

// Must be set before the component's module loads. A static import would be evaluated ahead of
// this line, hence the dynamic one below.
globalThis.vn = createCoreLibrary();
const { VariableTypeSelector } = await import('./VariableTypeSelector');

// Removes what each test rendered, so that queries on the whole screen don't find fields of an
// earlier case.
afterEach(cleanup);

describe('The type of a variable', () => {
  it.each([{}, { hideTypeName: true }])('is chosen by name, as %j', async (look) => {
    const onChange = vi.fn();
    render(
      <VariableTypeSelector variableType={vn.Variable.Number} nodeId="score" onChange={onChange} {...look} />,
    );
    const field = screen.getByRole('combobox', { name: 'Variable type' });
    expect(screen.getAllByRole('option').map(({ textContent }) => textContent)).toEqual([
      'Text',
      'Number',
      'Boolean',
      'Array',
      'Structure',
    ]);
    await userEvent.selectOptions(field, 'Structure');
    // The callback gets the type as a string, although the prop takes a vn.Variable value, and the
    // nodeId comes second.
    expect(onChange).toHaveBeenCalledWith('structure', 'score');
  });

  it('of several variables that differ is shown, and can be given to all, but not chosen', () => {
    render(<VariableTypeSelector variableType={vn.Variable.MixedTypes} nodeId="" onChange={vi.fn()} />);
    const options = screen.getAllByRole<HTMLOptionElement>('option');
    // The five types and, in first place, the disabled entry for mixed ones.
    expect(options).toHaveLength(6);
    expect([options[0]!.textContent, options[0]!.disabled]).toEqual(['Mixed types', true]);
  });

  it.each([{ readOnlyWithIcon: true }, { disabled: true, hideTypeName: true }])(
    'is only shown with %j',
    (look) => {
      render(
        <VariableTypeSelector variableType={vn.Variable.Array} nodeId="" onChange={vi.fn()} {...look} />,
      );
      expect(screen.queryByRole('combobox')).toBeNull();
      // Looks for the key in the case itself: the first case lacks hideTypeName and must show
      // "Array", the second must not.
      expect(screen.queryByText('Array') !== null).toBe(!('hideTypeName' in look));
    },
  );
});
