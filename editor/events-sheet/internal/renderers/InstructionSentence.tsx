/*
 * Turns one condition or action into a readable sentence whose parameters can be targeted one by
 * one. InstructionSentence looks up the metadata of the instruction and lets the core library
 * split the sentence into pieces. A piece that stands for a parameter is validated and drawn by
 * the renderer registered for its type, inside a SentencePart; other pieces are plain text with
 * search matches highlighted. When there is no usable metadata, a message names the missing
 * function and its extension instead.
 */
import type { InstructionMetadata, ParameterMetadata } from '@core/library';
import { getFunctionNameFromType } from '@editor/extensions/functionTypes';
import { ExtensionStoreContext } from '@editor/extensions/install/ExtensionStoreContext';
import { ParameterTypeRegistry } from '@editor/instructions/parameters/ParameterTypeRegistry';
import { getParametersForEventsWithoutObjects } from '@editor/instructions/parameters/parameterLookups';
import { getInstructionMetadata } from '@editor/project/events/getInstructionMetadata';
import { mapVector } from '@editor/project/mapFor';
import type { EventsScope } from '@editor/project/scope/EventsScope';
import { useCatalogue } from '@editor/services/Catalogue';
import { msg, Trans, t } from '@foundation/i18n';
import { highlightSearchMatches } from '@foundation/text/textRanges';
import { Fragment, memo, type ReactNode, useContext } from 'react';
import type { InstructionContext } from '../model/eventContexts';
import { type RowScope, type TreeView, useRowView, useTreeView } from '../tree/viewContexts';
import {
  DeprecatedParameterValue,
  InvalidParameterValue,
  MissingParameterValue,
  SentencePart,
} from './SentencePart';

/**
 * The numbered tags match the keys of the components given to Trans: 0 is the function, 1 the
 * behavior, 2 the extension. Translations may reorder them but have to keep the numbers.
 */
const missingMessages = {
  condition: msg('<0>{name}</0> condition from <2>{extensionName}</2> extension is missing.'),
  action: msg('<0>{name}</0> action from <2>{extensionName}</2> extension is missing.'),
  behaviorCondition: msg(
    '<0>{name}</0> condition on behavior <1>{behaviorName}</1> from <2>{extensionName}</2> extension is missing.',
  ),
  behaviorAction: msg(
    '<0>{name}</0> action on behavior <1>{behaviorName}</1> from <2>{extensionName}</2> extension is missing.',
  ),
};

function MissingInstructionMessage({ type, isCondition }: { type: string; isCondition: boolean }) {
  // The type is all that is left of a missing instruction, so the names in the message are taken
  // from it.
  const names = getFunctionNameFromType(type);
  // Only a missing instruction makes the sheet ask the store.
  const isInStore = !!useCatalogue(useContext(ExtensionStoreContext))?.byName[names.extensionName];
  const { condition, action, behaviorCondition, behaviorAction } = missingMessages;
  // A behavior name in the type picks the longer pair of messages, the only ones with a place for
  // it.
  const [ofCondition, ofAction] = names.behaviorName
    ? [behaviorCondition, behaviorAction]
    : [condition, action];
  return (
    <span className="instruction-missing">
      <Trans
        id={(isCondition ? ofCondition : ofAction).id}
        values={names}
        components={{
          0: <span className="function-name" />,
          1: <span className="behavior-name" />,
          2: <span className="extension-name" />,
        }}
      />
      {isInStore && ` ${t('Try installing it from the extension store.')}`}
    </span>
  );
}

/** The core library only sees a string there: whether it names a parameter depends on the function. */
function namesFunctionParameter(scope: EventsScope, parameter: ParameterMetadata, text: string): boolean {
  // The first one present wins: a function of a behavior or an object is looked up there, not
  // among the free functions of the extension. Outside of a function there are no parameters to
  // name, so the text can't be valid.
  const owner = scope.eventsBasedBehavior ?? scope.eventsBasedObject ?? scope.eventsFunctionsExtension;
  if (!owner || !scope.eventsFunction) return false;
  // Splitting an empty text gives one empty string, which the filter removes, leaving an empty
  // list of types.
  const types = parameter.getExtraInfo().split(',').filter(Boolean);
  // The text is an expression with quotes around the name, so slice(1, -1) turns "Speed" in quotes
  // into the bare Speed before comparing.
  return getParametersForEventsWithoutObjects(owner.getEventsFunctions(), scope.eventsFunction, types).some(
    (each) => each.getName() === text.slice(1, -1),
  );
}

/** Expressions and variables colour their own pieces. */
function getColorClass(parameter: ParameterMetadata): string {
  // The order of the checks matters: plain expressions and variables get no class, objects and
  // resources share one class per family, and whatever is left uses its own type as the class
  // name.
  const [type, valueType] = [parameter.getType(), parameter.getValueTypeMetadata()];
  if (['number', 'expression', 'string'].includes(type) || valueType.isVariable()) return '';
  if (valueType.isObject()) return 'object';
  return valueType.isResource() ? 'resource' : type;
}

/** No component, because a sheet shows hundreds of them. */
function renderParameter(
  context: InstructionContext,
  metadata: InstructionMetadata,
  parameterIndex: number,
  { projectScopedContainers, projectScopedContainersAccessor: accessor }: RowScope,
  view: TreeView,
): ReactNode {
  // The index must be below the parameter count of the metadata; InstructionSentence checks that
  // before calling.
  const parameterMetadata = metadata.getParameter(parameterIndex);
  const expression = context.instruction.getParameter(parameterIndex);
  const value = expression.getPlainString();
  const validation = vn.InstructionValidator.validateParameter(
    vn.JsPlatform.get(),
    projectScopedContainers,
    context.instruction,
    metadata,
    parameterIndex,
  );
  // Both checks have to pass for a parameter that names a function parameter. For other types the
  // core library alone decides, and the lookup in the function is skipped.
  const expressionIsValid =
    validation.isValid() &&
    (parameterMetadata.getType() !== 'functionParameterName' ||
      namesFunctionParameter(accessor.getScope(), parameterMetadata, value));
  // The three value components are handed over so that the registered renderers mark invalid,
  // deprecated and missing values the way the rest of the sheet does.
  return ParameterTypeRegistry.renderInlineParameter({
    ...view,
    value,
    expression,
    parameterMetadata,
    expressionIsValid,
    hasDeprecationWarning:
      view.showDeprecatedInstructionWarning !== 'no' && validation.hasDeprecationWarning(),
    projectScopedContainersAccessor: accessor,
    projectScopedContainers,
    InvalidParameterValue,
    DeprecatedParameterValue,
    MissingParameterValue,
  });
}

/** Memoized, because it validates every parameter: a row that only moves or is selected doesn't do that again. */
export const InstructionSentence = memo(function InstructionSentence(
  props: Omit<InstructionContext, 'event'>,
) {
  const { instruction, isCondition } = props;
  // Memoizing only compares props: a change of either context still renders the sentence again.
  const row = useRowView();
  const view = useTreeView();
  const { highlightedSearchText, highlightedSearchMatchCase: matchCase } = view;
  // Must be settled before the formatter runs, since the pieces and their parameter indexes only
  // make sense with real metadata.
  const metadata = getInstructionMetadata(instruction.getType(), isCondition);
  if (vn.MetadataProvider.isBadInstructionMetadata(metadata))
    return <MissingInstructionMessage type={instruction.getType()} isCondition={isCondition} />;

  // The event comes from the row, which is why the props leave it out. A parameter target needs it
  // together with the instruction and its list.
  const context = { ...props, event: row.event };
  const pieces = vn.InstructionSentenceFormatter.get().getAsFormattedText(instruction, metadata);
  return mapVector(pieces, (piece, position) => {
    // The number attached to a piece is its parameter index. A negative one, or one past the
    // parameters the metadata knows, makes the piece plain text: with 2 parameters, 0 and 1 become
    // editable parts, while -1 and 2 don't.
    const index = piece.getUserData();
    return index >= 0 && index < metadata.getParametersCount() ? (
      <SentencePart
        key={position}
        target={{ kind: 'parameter', ...context, parameterIndex: index }}
        className={getColorClass(metadata.getParameter(index))}
      >
        {renderParameter(context, metadata, index, row, view)}
      </SentencePart>
    ) : (
      <Fragment key={position}>
        {highlightSearchMatches(piece.getString(), highlightedSearchText, { matchCase })}
      </Fragment>
    );
  });
});
