import type { Project } from '@core/library';
import { useObjectThumbnails } from '@editor/pickers/useObjectThumbnails';
import { i18n, t } from '@foundation/i18n';
import { styled } from '@mui/material/styles';
import visuallyHidden from '@mui/utils/visuallyHidden';
import { ListIcon } from '@ui/lists/ListIcon';
import { type ReactNode, useEffect, useRef } from 'react';
import type { EnumeratedExpression } from '../../catalogue/CatalogueEntry';
import { getParameterTypeText } from '../../parameters/parameterTypeLabels';
import { getVariablesContainerSourceIcon, getVariableTypeIcon } from '../../variableIcons';
import type { ExpressionAutocompletion } from '../ExpressionAutocompletion';
import { AnchoredLayer } from './AnchoredLayer';
import { type AutocompletionsState, getRemainingCompletionsCount } from './autocompletionsState';

const maxLabelLength = 46;

const Panels = styled('div')({
  display: 'flex',
  alignItems: 'flex-start',
  gap: 4,
  maxWidth: 'calc(100vw - 16px)',
  fontSize: 13,
  color: 'var(--theme-text-default-color)',
  '& > div': {
    boxSizing: 'border-box',
    maxHeight: 234,
    overflow: 'hidden auto',
    borderRadius: 6,
    backgroundColor: 'var(--theme-surface-alternate-canvas-light-background-color)',
    boxShadow:
      '0 0 0 1px color-mix(in srgb, var(--theme-text-default-color) 20%, transparent), 0 4px 16px rgb(0 0 0 / 30%)',
  },
  '& .list': { width: 370 },
  '& .details': { width: 300, padding: '8px 12px', overflowWrap: 'anywhere', '& p': { margin: '0 0 6px' } },
  '& .row': {
    display: 'flex',
    alignItems: 'center',
    gap: 6,
    height: 26,
    padding: '0 8px',
    cursor: 'default',
  },
  '& .row:hover': { backgroundColor: 'var(--theme-hover-background-color)' },
  '& .row[aria-selected="true"]': {
    color: 'var(--theme-selection-color)',
    backgroundColor: 'var(--theme-selection-background-color)',
  },
  '& .row svg': { fontSize: 16, flexShrink: 0 },
  '& .label': { overflow: 'hidden', whiteSpace: 'nowrap', textOverflow: 'ellipsis' },
  '& i': { opacity: 0.8 },
});

function renderVariableIcons(source: number, variableType: number): ReactNode {
  const [SourceIcon, TypeIcon] = [getVariablesContainerSourceIcon(source), getVariableTypeIcon(variableType)];
  return (
    <>
      {source !== vn.VariablesContainer.Unknown && <SourceIcon />}
      <TypeIcon />
    </>
  );
}

function toVariableType(valueType: string): number {
  const primitiveType = vn.ValueTypeMetadata.getPrimitiveValueType(valueType);
  if (primitiveType === 'number') return vn.Variable.Number;
  return primitiveType === 'boolean' ? vn.Variable.Boolean : vn.Variable.String;
}

function renderIcon(item: ExpressionAutocompletion, getThumbnail: ReturnType<typeof useObjectThumbnails>) {
  const image = (src: string) => src && <ListIcon iconSize={16} src={src} />;
  switch (item.kind) {
    case 'Expression':
      return image(item.expression.iconFilename);
    case 'Object':
      return image(
        item.objectConfiguration ? getThumbnail(item.objectConfiguration) : 'res/types/object.png',
      );
    case 'Behavior': {
      const metadata = vn.MetadataProvider.getBehaviorMetadata(vn.JsPlatform.get(), item.behaviorType);
      return image(metadata.getIconFilename() || 'res/types/behavior.png');
    }
    case 'Variable':
      return renderVariableIcons(item.variableScope, item.variableType);
    case 'Property':
      return renderVariableIcons(vn.VariablesContainer.Properties, toVariableType(item.valueType));
    case 'Parameter':
      return renderVariableIcons(vn.VariablesContainer.Parameters, toVariableType(item.valueType));
    case 'Text':
      return null;
  }
}

function renderLabel(item: ExpressionAutocompletion): ReactNode {
  const { completion } = item;
  const name = completion.length > maxLabelLength ? `${completion.slice(0, maxLabelLength)}…` : completion;
  if (item.kind !== 'Expression' || item.expression.parameters.length === 0) return name;
  const types = item.expression.parameters.map((parameter) => getParameterTypeText(parameter.getType()));
  return (
    <>
      {name}(<i>{types.join(', ')}</i>)
    </>
  );
}

const ExpressionDetailsPanel = ({ expression }: { expression: EnumeratedExpression }) => (
  <div className="details">
    <p>{expression.description}</p>
    {expression.parameters.map((parameter) => (
      <div key={parameter.ptr}>
        <i>{getParameterTypeText(parameter.getType())}</i> – {parameter.getDescription()}
      </div>
    ))}
  </div>
);

interface AutocompletionRowProps {
  isSelected: boolean;
  icon: ReactNode;
  onClick: () => void;
  children: ReactNode;
}

function AutocompletionRow({ isSelected, icon, onClick, children }: AutocompletionRowProps) {
  return (
    // biome-ignore lint/a11y/useKeyWithClickEvents: the text field handles the keyboard for the list
    <div className="row" role="option" tabIndex={-1} aria-selected={isSelected} onClick={onClick}>
      {icon}
      <span className="label">{children}</span>
    </div>
  );
}

interface ExpressionAutocompletionsPopupProps {
  project: Project;
  state: AutocompletionsState;
  anchorEl: HTMLElement;
  onChoose: (completion: ExpressionAutocompletion) => void;
  onShowEverything: () => void;
}

export function ExpressionAutocompletionsPopup(props: ExpressionAutocompletionsPopupProps) {
  const { autocompletions, additionalActions, selectedCompletionIndex } = props.state;
  const getThumbnail = useObjectThumbnails(props.project);
  const list = useRef<HTMLDivElement>(null);
  useEffect(() => {
    if (selectedCompletionIndex > 0 || list.current?.scrollTop)
      list.current?.querySelector('[aria-selected="true"]')?.scrollIntoView({ block: 'nearest' });
  }, [selectedCompletionIndex]);
  const remainingCount = getRemainingCompletionsCount(props.state);
  const selected = autocompletions[selectedCompletionIndex];

  return (
    <AnchoredLayer anchorEl={props.anchorEl}>
      {/* The text field keeps the focus, and with it the caret. */}
      <Panels translate="no" onMouseDown={(event) => event.preventDefault()}>
        <div
          ref={list}
          className="list"
          role="listbox"
          aria-label={t('Completions')}
          onWheel={remainingCount > 0 ? props.onShowEverything : undefined}
        >
          {autocompletions.slice(0, autocompletions.length - remainingCount).map((item, index) => (
            <AutocompletionRow
              // biome-ignore lint/suspicious/noArrayIndexKey: rows have no state, and reusing them is faster
              key={index}
              isSelected={index === selectedCompletionIndex}
              icon={renderIcon(item, getThumbnail)}
              onClick={() => props.onChoose(item)}
            >
              {renderLabel(item)}
            </AutocompletionRow>
          ))}
          {remainingCount > 0 && (
            <AutocompletionRow isSelected={false} icon={null} onClick={props.onShowEverything}>
              <i>{t('And others...')}</i>
            </AutocompletionRow>
          )}
          {additionalActions.map((action, index) => (
            <AutocompletionRow
              key={action.id}
              isSelected={autocompletions.length + index === selectedCompletionIndex}
              icon={action.renderIcon()}
              onClick={action.onClick}
            >
              {i18n._(action.translatableValue)}
            </AutocompletionRow>
          ))}
        </div>
        {/* For screen readers, which only follow the focus. */}
        <span aria-live="polite" style={visuallyHidden}>
          {selected && renderLabel(selected)}
        </span>
        {selected?.kind === 'Expression' && <ExpressionDetailsPanel expression={selected.expression} />}
      </Panels>
    </AnchoredLayer>
  );
}
