import { GripHorizontal, Plus, Trash2, X } from 'lucide-react';
import { type PointerEvent, useState } from 'react';
import { isOfInputMethod } from '../../Runtime/pages/inputMethods';
import { IconButton } from '../shared/IconButton';
import {
  changeChoice,
  changeNode,
  type Dialogue,
  type DialogueNode,
  removeNode,
  renameNode,
} from './Dialogue';
import { focusLast } from './focusLast';

interface Props {
  dialogue: Dialogue;
  node: DialogueNode;
  /** Consecutive edits with the same name are undone in one step. */
  onEdit: (dialogue: Dialogue, name?: string) => void;
  onDragStart: (event: PointerEvent) => void;
  onConnectStart: (event: PointerEvent, choice: number) => void;
}

export function NodeCard({ dialogue, node, onEdit, onDragStart, onConnectStart }: Props) {
  const { title, text, choices, x, y } = node;
  /** The title as it is being typed: the node's own is trimmed and unique. */
  const [typed, setTyped] = useState<{ title: string; formerTitle: string } | null>(null);
  return (
    <article className="node" aria-label={title} style={{ left: x, top: y }}>
      <header onPointerDown={onDragStart}>
        <GripHorizontal size={16} aria-hidden />
        <input
          value={typed?.title ?? title}
          aria-label="Title"
          spellCheck={false}
          onPointerDown={(event) => event.stopPropagation()}
          onKeyDown={(event) =>
            event.key === 'Enter' && !isOfInputMethod(event) && event.currentTarget.blur()
          }
          onChange={({ target }) => {
            const formerTitle = typed?.formerTitle ?? title;
            setTyped({ title: target.value, formerTitle });
            onEdit(
              renameNode(dialogue, title, target.value.trim() || formerTitle),
              `title of ${formerTitle}`,
            );
          }}
          onBlur={() => setTyped(null)}
        />
        <IconButton
          icon={Trash2}
          label="Delete the node"
          disabled={dialogue.nodes.length === 1}
          onPointerDown={(event) => event.stopPropagation()}
          onClick={() => onEdit(removeNode(dialogue, title))}
        />
      </header>
      <textarea
        value={text}
        placeholder="What is said"
        aria-label="Text"
        onChange={({ target }) =>
          onEdit(changeNode(dialogue, title, { text: target.value }), `text of ${title}`)
        }
      />
      {choices.map((choice, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: an answer has no id besides its index.
        <div key={index} className="choice">
          <input
            value={choice.text}
            placeholder="Answer, or empty to go on"
            aria-label="Answer"
            onChange={({ target }) =>
              onEdit(
                changeChoice(dialogue, title, index, { text: target.value }),
                `answer ${index} of ${title}`,
              )
            }
          />
          <IconButton
            icon={X}
            label="Delete the answer"
            onClick={() => onEdit(changeChoice(dialogue, title, index, null))}
          />
          <select
            value={choice.next ?? ''}
            aria-label="Leads to"
            onChange={({ target }) =>
              onEdit(changeChoice(dialogue, title, index, { next: target.value || null }))
            }
          >
            <option value="">The end of the dialogue</option>
            {dialogue.nodes.map((other) => (
              // Without a value, browsers return the text with its spaces collapsed.
              <option key={other.title} value={other.title}>
                {other.title}
              </option>
            ))}
          </select>
          <span
            className={choice.next === null ? 'port' : 'port connected'}
            title="Drag to the node that follows. Click to disconnect."
            onPointerDown={(event) => onConnectStart(event, index)}
          />
        </div>
      ))}
      <footer>
        <button
          type="button"
          onClick={({ currentTarget }) => {
            onEdit(changeNode(dialogue, title, { choices: [...choices, { text: '', next: null }] }));
            focusLast(currentTarget.closest('article')!, '.choice input');
          }}
        >
          <Plus size={14} aria-hidden />
          Answer
        </button>
      </footer>
    </article>
  );
}
