import type { ParameterMetadata } from '@core/library';
import {
  addParameter,
  getFunction,
  getShownParameters,
  isLifecycleFunction,
  parametersClipboard,
  pasteParameters,
} from '@editor/extensions/edits/parameters';
import type { VariableEditorRequest } from '@editor/instructions/parameters/ParameterFieldProps';
import { getObjectTypeForParameter } from '@editor/instructions/parameters/parameterLookups';
import { useEditRevision } from '@editor/project/edits/useProjectEdits';
import { mapFor } from '@editor/project/mapFor';
import type { ProjectScopedContainersAccessor } from '@editor/project/scope/ProjectScopedContainersAccessor';
import { t } from '@foundation/i18n';
import { FlatButton } from '@ui/buttons/FlatButton';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { AddIcon, PasteIcon } from '@ui/icons/icons';
import { ScrollView } from '@ui/layout/ScrollView';
import { EmptyStatePlaceholder } from '@ui/status/EmptyStatePlaceholder';
import { type ReactNode, type Ref, useEffect, useImperativeHandle, useRef, useState } from 'react';
import { getFunctionHelpPagePath } from './EventsFunctionPropertiesEditor';
import { Fields, FieldsLine, type RevealRequest } from './fields';
import { ParameterBlock, type ParameterList } from './ParameterBlock';
import { useReplacementQuestion } from './useDeclarationEdits';

export interface ParametersEditorHandle {
  editEventsFunctionParameter(request: VariableEditorRequest): void;
}

interface EventsFunctionParametersEditorProps {
  ref?: Ref<ParametersEditorHandle>;
  accessor: ProjectScopedContainersAccessor;
  /** Only labels and descriptions can be changed. */
  freezeParameters?: boolean;
  /** Scrolls with the parameters, above them. */
  children?: ReactNode;
}

export function EventsFunctionParametersEditor({
  ref,
  accessor,
  freezeParameters,
  children,
}: EventsFunctionParametersEditorProps) {
  const scope = accessor.getScope();
  useEditRevision(['extensions']);
  const confirmReplacement = useReplacementQuestion('parameters');
  const draggedIndex = useRef(0);
  const [revealed, setRevealed] = useState<RevealRequest<ParameterMetadata> | null>(null);

  const eventsFunction = getFunction(scope);
  const parameters = getShownParameters(scope);
  const count = parameters.getParametersCount();
  const isFrozen = freezeParameters || isLifecycleFunction(scope);
  const isFromGetter = eventsFunction.getFunctionType() === vn.EventsFunction.ActionWithOperator;
  const isLocked = isFrozen || isFromGetter;
  // Reading the system's clipboard blocks the page, so not on every render: when the user comes to the fields.
  const [hasCopiedParameters, setHasCopiedParameters] = useState(false);
  const checkClipboard = () => setHasCopiedParameters(parametersClipboard.hasContent());
  useEffect(checkClipboard, []);
  const content = useRef<HTMLDivElement>(null);
  useEffect(() => {
    content.current?.parentElement?.scrollTo({ top: 0 });
  }, [eventsFunction]);
  const canPaste = !isLocked && hasCopiedParameters;

  const reveal = (item: ParameterMetadata) => setRevealed({ item, shouldFocus: true });
  const revealNamed = (name: string | null) => {
    if (name && parameters.isAlive && parameters.hasParameterNamed(name))
      reveal(parameters.getParameter(name));
  };
  const add = () => reveal(addParameter(accessor));
  const paste = (position: number) =>
    void pasteParameters(accessor, position, confirmReplacement).then(revealNamed);

  useImperativeHandle(ref, () => ({
    editEventsFunctionParameter({ variableName: name, shouldCreate, variableType: type }) {
      if (shouldCreate && type && !isLocked) reveal(addParameter(accessor, { name, type }));
      else revealNamed(name);
    },
  }));

  const list: ParameterList = {
    accessor,
    scope,
    count,
    isLocked,
    draggedIndex,
    revealed,
    reveal,
    paste,
    onCopied: checkClipboard,
  };
  const isEmpty = count === 0 && !isLocked;
  return (
    <>
      <ScrollView autoHideScrollbar>
        <Fields
          ref={content}
          onPointerEnter={checkClipboard}
          className="function-parameters"
          style={{ padding: 8 }}
        >
          {children}
          {mapFor(0, count, (index) => {
            const parameter = parameters.getParameterAt(index);
            return (
              <ParameterBlock
                // Those of a getter are made for each render.
                key={isFromGetter ? index : parameter.ptr}
                list={list}
                parameter={parameter}
                index={index}
                objectType={getObjectTypeForParameter(parameters, index)}
              />
            );
          })}
          {isEmpty && (
            <EmptyStatePlaceholder
              title={t('Add your first parameter')}
              description={t('Parameters allow function users to give data.')}
              actionLabel={t('Add a parameter')}
              onAction={add}
              helpPagePath={getFunctionHelpPagePath(scope)}
              helpPageAnchor="add-and-use-parameters"
              secondaryActionLabel={canPaste ? t('Paste') : undefined}
              secondaryActionIcon={<PasteIcon />}
              onSecondaryAction={() => paste(count)}
            />
          )}
        </Fields>
      </ScrollView>
      {!isEmpty && !isFrozen && (
        // On the left: the button of the guide floats over the bottom right corner of the window.
        <FieldsLine onPointerEnter={checkClipboard} onFocus={checkClipboard} style={{ padding: 8 }}>
          <RaisedButton primary icon={<AddIcon />} label={t('Add')} disabled={isLocked} onClick={add} />
          <FlatButton
            leftIcon={<PasteIcon />}
            label={t('Paste')}
            disabled={!canPaste}
            onClick={() => paste(count)}
          />
        </FieldsLine>
      )}
    </>
  );
}
