/** What a model needs to know of the functions that its scripts call. Their schemas would be twice as long. */
import { editorFunctions } from '@editor/editor-functions/editorFunctions';
import { formatType } from '@editor/editor-functions/model/checkArguments';
import type { JsonSchema } from '@editor/editor-functions/model/EditorFunction';
import { isUsableArgument } from '@editor/editor-functions/model/onlineArguments';
import { describeScopeTypes, getScopeTypes } from '@editor/editor-functions/model/scopeArguments';

/** A shorter comment costs less than looking for it. */
const shortComment = 30;

/** Writes types with a line for each field. What a comment has said once isn't repeated. */
function makeFormatter(): (schema: JsonSchema) => string {
  const said = new Set<string>();

  function describe(field: JsonSchema): string {
    const scopeTypes = getScopeTypes(field);
    const comment = field.description?.replace(scopeTypes ? describeScopeTypes(scopeTypes) : '', '').trim();
    if (!comment || said.has(comment)) return '';
    if (comment.length > shortComment) said.add(comment);
    return ` // ${comment}`;
  }

  return function format(schema): string {
    const { type, items, properties, required = [] } = schema;
    const scopeTypes = getScopeTypes(schema);
    if (scopeTypes) return `Scope<${scopeTypes.join(' | ')}>`;
    if (type === 'array' && items) return `${format(items)}[]`;
    if (!properties) return formatType(schema);
    const fields = Object.entries(properties)
      .filter(([, field]) => isUsableArgument(field))
      .map(
        ([name, field]) => `${name}${required.includes(name) ? '' : '?'}: ${format(field)}${describe(field)}`,
      );
    return fields.length > 0 ? `{\n${fields.join('\n')}\n}` : '{}';
  };
}

/** All of the functions. */
export function declareFunctions(names: readonly string[]): string {
  const format = makeFormatter();
  const declarations = names.map((name) => {
    const { description, inputSchema, returns } = editorFunctions[name]!;
    return `/** ${description} */\n${name}(${format(inputSchema)})${returns ? `: ${returns}` : ''}`;
  });
  return declarations.join('\n\n');
}

/** Only these arguments, and not what the functions return. */
export function declareArguments(argumentsByFunction: Readonly<Record<string, readonly string[]>>): string {
  const format = makeFormatter();
  const declarations = Object.entries(argumentsByFunction).map(([name, argumentNames]) => {
    const { description, inputSchema } = editorFunctions[name]!;
    const properties = Object.fromEntries(
      argumentNames.map((each) => [each, inputSchema.properties![each]!]),
    );
    return `/** ${description} */\n${name}(${format({ ...inputSchema, properties })})`;
  });
  return declarations.join('\n\n');
}
