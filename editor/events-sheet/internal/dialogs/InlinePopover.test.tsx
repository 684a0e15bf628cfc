// @vitest-environment happy-dom

import { fireEvent, screen } from '@testing-library/react';
import { Dialog } from '@ui/dialogs/Dialog';
import { renderWidget } from '@ui/testing/renderWidget';
import { expect, test, vi } from 'vitest';
import { InlinePopover } from './InlinePopover';

// The popover applies on a press outside it, except while a dialog is open in the document.
test('a press elsewhere applies the field, but none in a dialog that it has opened in another place', () => {
  const onApply = vi.fn();
  const show = (hasDialog: boolean) => (
    <>
      <InlinePopover anchorEl={document.body} onApply={onApply} onRequestClose={() => {}}>
        <input />
      </InlinePopover>
      {hasDialog && <Dialog open title="Project resources" />}
    </>
  );
  const { rerender } = renderWidget(show(true));
  // The dialog is a sibling of the popover and not its child in React, so the press doesn't count
  // as inside. Only the check for an open dialog holds the apply back.
  fireEvent.pointerDown(screen.getByText('Project resources'));
  expect(onApply).not.toHaveBeenCalled();
  rerender(show(false));
  // The same listener answers once the dialog is gone, which shows that it was held back and not
  // removed.
  fireEvent.pointerDown(document.body);
  expect(onApply).toHaveBeenCalledOnce();
});
