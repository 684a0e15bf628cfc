// @vitest-environment happy-dom
import { fireEvent, screen } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { renderWidget } from '../testing/renderWidget';
import { createDragSourceAndDropTarget } from './createDragSourceAndDropTarget';

// happy-dom has no layout.
document.elementsFromPoint = () => [];

const Row = createDragSourceAndDropTarget('row', { touchDragStart: 'immediate' });

test('a row that leaves its list while it is pressed is not dragged', () => {
  const beginDrag = vi.fn(() => ({}));
  const showRow = (name: string) => (
    <Row key={name} beginDrag={beginDrag} canDrop={() => true} drop={() => {}}>
      {({ connectDragSource }) => connectDragSource(<div>{name}</div>)}
    </Row>
  );
  const drag = (name: string, whilePressed = () => {}) => {
    fireEvent.mouseDown(screen.getByText(name), { clientX: 10, clientY: 10 });
    whilePressed();
    fireEvent.mouseMove(document.body, { clientX: 60, clientY: 10 });
    fireEvent.mouseUp(document.body);
  };

  const { rerender } = renderWidget([showRow('Crab'), showRow('Gull')]);
  drag('Crab', () => rerender([showRow('Gull')]));
  expect(beginDrag).not.toHaveBeenCalled();
  drag('Gull');
  expect(beginDrag).toHaveBeenCalledOnce();
});
