/*
 * Renders the content of a lesson, one element for each item of a list. LessonItemsList hands each
 * item to LessonItemView, which picks the element by the item's type; an open task calls
 * LessonItemsList again for its own items and its answer, so the components are recursive. Whether
 * a task is done belongs to the caller, who passes it in through getTask and hears of ticks
 * through onComplete. Zoom and open states live in the components and are lost when they unmount.
 */
import type { LessonItem } from '@editor/services/learning';
import { t } from '@foundation/i18n';
import { FlatButton } from '@ui/buttons/FlatButton';
import { Records } from '@ui/errors/RecordBoundary';
import { Checkbox } from '@ui/fields/Checkbox';
import { FoldingSection, FoldingSectionBody, FoldingSectionHeader } from '@ui/layout/FoldingSection';
import { getSurfaceBackgroundColor } from '@ui/layout/Surface';
import { ImageWithFallback } from '@ui/media/ImageWithFallback';
import { type NoticeKind, NoticeMessage } from '@ui/status/NoticeMessage';
import { LightweightJavaScriptCodeBlock } from '@ui/text/LightweightJavaScriptCodeBlock';
import { MarkdownText } from '@ui/text/MarkdownText';
import { Text } from '@ui/text/Text';
import { UiThemeContext } from '@ui/themes/UiThemeContext';
import { type PointerEvent, type ReactNode, useContext, useRef, useState } from 'react';

/**
 * The sum of horizontal movement up to which a press still counts as a click: moves of 3 and -1
 * add up to 4 and toggle the zoom, while 3 and -2 add up to 5 and don't.
 */
const largestClickMove = 4;

/** An image that a click enlarges. Its hidden parts can be dragged into view. */
export function ZoomableImage({ src }: { src: string }) {
  const [isLarge, setIsLarge] = useState(false);
  // A ref, because the sum changes with each move of a drag and nothing that is rendered depends
  // on it. It has to outlive the release of the pointer, since the click event comes after that
  // and reads it.
  const draggedBy = useRef(0);
  const drag = ({ buttons, movementX, currentTarget }: PointerEvent) => {
    // The value 1 means that the primary button alone is held. While the image is small nothing is
    // added up, so a press that moves a little more still enlarges it.
    if (!isLarge || buttons !== 1) return;
    // Absolute values, so that a drag to the right and back to its start isn't taken for a click.
    draggedBy.current += Math.abs(movementX);
    // The parent is the div that scrolls. Subtracting makes the image follow the pointer: a move
    // of 10 to the left raises scrollLeft by 10 and shows more of the right side.
    currentTarget.parentElement!.scrollLeft -= movementX;
  };
  return (
    <div style={{ width: '90%', margin: '8px auto', overflowX: 'auto' }}>
      <button
        type="button"
        aria-label={isLarge ? t('Zoom out') : t('Zoom in')}
        aria-pressed={isLarge}
        onPointerDown={() => {
          draggedBy.current = 0;
        }}
        onPointerMove={drag}
        onClick={() => draggedBy.current <= largestClickMove && setIsLarge(!isLarge)}
        style={{
          display: 'block',
          width: isLarge ? '140%' : '100%',
          padding: 0,
          border: 0,
          background: 'none',
          cursor: isLarge ? 'grab' : 'zoom-in',
        }}
      >
        <ImageWithFallback src={src} alt="" draggable={false} style={{ display: 'block', width: '100%' }} />
      </button>
    </div>
  );
}

/** Stays in view while the tasks below it are scrolled. */
export function TasksBar({ title, children }: { title: string; children: ReactNode }) {
  const theme = useContext(UiThemeContext);
  return (
    <div
      style={{
        position: 'sticky',
        top: 0,
        zIndex: 1,
        display: 'flex',
        alignItems: 'center',
        gap: 8,
        padding: '6px 0',
        backgroundColor: getSurfaceBackgroundColor(theme, 'dark'),
      }}
    >
      <Text size="sub-title" noMargin style={{ flex: 1 }}>
        {title}
      </Text>
      {children}
    </div>
  );
}

/** The solution, which isn't shown unasked. */
export const Answer = ({ children }: { children: ReactNode }) => (
  <FoldingSection kind="answer">
    <FoldingSectionHeader>{t('Answer')}</FoldingSectionHeader>
    <FoldingSectionBody>{children}</FoldingSectionBody>
  </FoldingSection>
);

/**
 * Code without a language is taken for JavaScript. The pattern ignores case but is anchored at
 * both ends, so 'JS' matches, while 'json' and 'jsx' don't and are passed on as plain.
 */
const LessonCodeBlock = ({ code, language = 'js' }: { code: string; language?: string }) => (
  <div style={{ margin: '12px 0' }}>
    <LightweightJavaScriptCodeBlock
      code={code.replaceAll('\t', '  ')}
      isPlain={!/^(js|javascript)$/i.test(language)}
      maxHeight={480}
    />
  </div>
);

function LessonTable({ header, rows }: { header: string[]; rows: string[][] }) {
  // Without a single cell nothing is rendered, not even the margins. An empty header above filled
  // rows still gives a table, just without a thead.
  if (![header, ...rows].some((row) => row.length > 0)) return null;
  // Short rows stay short: filled up, those below a wide one would freeze the page.
  const renderRow = (row: string[], Cell: 'th' | 'td') =>
    row.map((cell, index) => (
      // biome-ignore lint/suspicious/noArrayIndexKey: the content of a lesson never changes
      <Cell key={index} style={{ padding: '6px 10px', textAlign: 'start' }}>
        <MarkdownText source={cell} />
      </Cell>
    ));
  const rowStyle = { borderBottom: '1px solid currentColor' };
  return (
    <div style={{ overflowX: 'auto', margin: '12px 0' }}>
      <table style={{ width: '100%', borderCollapse: 'collapse' }}>
        {header.length > 0 && (
          <thead>
            <tr style={rowStyle}>{renderRow(header, 'th')}</tr>
          </thead>
        )}
        <tbody>
          {rows.map((row, index) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: as above
            <tr key={index} style={rowStyle}>
              {renderRow(row, 'td')}
            </tr>
          ))}
        </tbody>
      </table>
    </div>
  );
}

/**
 * Typed as strings so that includes accepts whatever kind a lesson gives, while satisfies still
 * checks each entry against NoticeKind. A callout of a kind that isn't listed here is shown as
 * 'info'.
 */
const noticeKinds: readonly string[] = ['info', 'warning', 'error', 'valid'] satisfies NoticeKind[];

export interface TaskProps {
  isDone: boolean;
  onComplete: (isDone: boolean) => void;
}

/** A part of a lesson that the user does, and ticks. */
function LessonTask({
  item,
  isDone,
  onComplete,
}: { item: Extract<LessonItem, { type: 'task' }> } & TaskProps) {
  // The items of a task exist only while it is open, so closing it also drops their state, such as
  // an enlarged image.
  const [isOpen, setIsOpen] = useState(false);
  return (
    <section style={{ margin: '12px 0' }}>
      <TasksBar title={item.title}>
        <FlatButton
          aria-expanded={isOpen}
          label={isOpen ? t('Close task') : t('Open task')}
          onClick={() => setIsOpen(!isOpen)}
        />
      </TasksBar>
      {isOpen && (
        <>
          <Checkbox label={t('Done')} checked={isDone} onCheck={(_, checked) => onComplete(checked)} />
          <LessonItemsList items={item.items} />
          {item.answer && (
            <Answer>
              <LessonItemsList items={item.answer.items} />
            </Answer>
          )}
        </>
      )}
    </section>
  );
}

interface LessonItemsListProps {
  items: readonly LessonItem[];
  /** Tasks inside of tasks can't be ticked, and aren't shown. */
  getTask?: (itemIndex: number) => TaskProps;
}

/**
 * The index given to getTask counts items of all types and not just tasks: in a text followed by a
 * task, the task has index 1. Without getTask the task prop is undefined, and LessonItemView then
 * renders null for a task, which is how the inner lists leave them out.
 */
export const LessonItemsList = ({ items, getTask }: LessonItemsListProps) => (
  <Records>
    {items.map((item, index) => (
      // biome-ignore lint/suspicious/noArrayIndexKey: the content of a lesson never changes
      <LessonItemView key={index} item={item} task={getTask?.(index)} />
    ))}
  </Records>
);

function LessonItemView({ item, task }: { item: LessonItem; task: TaskProps | undefined }) {
  switch (item.type) {
    case 'text':
      return <MarkdownText isStandaloneText source={item.text} />;
    case 'image':
      return (
        <figure style={{ margin: '12px 0', textAlign: 'center' }}>
          <ZoomableImage src={item.url} />
          <Caption text={item.caption} />
        </figure>
      );
    case 'video':
      return (
        <figure style={{ margin: '12px 0', textAlign: 'center' }}>
          {/* biome-ignore lint/a11y/useMediaCaption: the services have none */}
          <video src={item.url} controls style={{ maxWidth: '80%' }} />
          <Caption text={item.caption} />
        </figure>
      );
    case 'code':
      return <LessonCodeBlock code={item.code} language={item.language} />;
    case 'callout':
      return (
        <NoticeMessage kind={noticeKinds.includes(item.kind) ? (item.kind as NoticeKind) : 'info'}>
          <MarkdownText allowParagraphs source={item.text} />
        </NoticeMessage>
      );
    case 'table':
      return <LessonTable header={item.header ?? []} rows={item.rows} />;
    case 'task':
      return task ? <LessonTask item={item} {...task} /> : null;
    default:
      // A kind that this version doesn't know.
      return null;
  }
}

/**
 * An absent or empty caption renders nothing, so that no empty line is left under the figure.
 */
const Caption = ({ text }: { text?: string }) =>
  text ? (
    <Text color="secondary" noMargin>
      <MarkdownText source={text} />
    </Text>
  ) : null;
