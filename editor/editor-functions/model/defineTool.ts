import type { Project } from '@core/library';
import * as z from 'zod';
import { checkArguments } from './checkArguments';
import type {
  EditorFunction,
  EditorFunctionContext,
  EditorFunctionRendering,
  EditorFunctionRenderOptions,
  EditorFunctionResult,
  JsonSchema,
} from './EditorFunction';

type ArgumentsOf<Shape extends z.ZodRawShape> = z.output<z.ZodObject<Shape>>;

interface ToolDefinition<Shape extends z.ZodRawShape, OpenProject>
  extends Pick<EditorFunction, 'description' | 'returns' | 'modifiesProject'> {
  /** Use `z.strictObject` for nested objects, so that a misspelled field is reported. */
  args: Shape;
  getModifiesProject?(args: ArgumentsOf<Shape>): boolean;
  needsApproval?(args: ArgumentsOf<Shape>): boolean;
  renderForEditor?(options: EditorFunctionRenderOptions<ArgumentsOf<Shape>>): EditorFunctionRendering;
  launchFunction(
    context: EditorFunctionContext<ArgumentsOf<Shape>, OpenProject>,
  ): EditorFunctionResult | Promise<EditorFunctionResult>;
}

function toJsonSchema(schema: z.ZodType): JsonSchema {
  const { $schema: _, ...jsonSchema } = z.toJSONSchema(schema, {
    io: 'input',
    // The bounds of safe integers would only lengthen what agents read.
    override({ jsonSchema }) {
      if (jsonSchema.maximum === Number.MAX_SAFE_INTEGER) delete jsonSchema.maximum;
      if (jsonSchema.minimum === Number.MIN_SAFE_INTEGER) delete jsonSchema.minimum;
    },
  });
  return jsonSchema as JsonSchema;
}

function define<Shape extends z.ZodRawShape, OpenProject>({
  args: shape,
  getModifiesProject,
  needsApproval,
  renderForEditor,
  launchFunction,
  ...description
}: ToolDefinition<Shape, OpenProject>): EditorFunction<OpenProject> {
  const schema = z.strictObject(shape);
  let inputSchema: JsonSchema | undefined;
  // Only when needed: there are so many tools that the page would freeze while it loads them.
  const getInputSchema = () => (inputSchema ??= toJsonSchema(schema));
  const check = (args: unknown) => checkArguments(schema, getInputSchema(), args) as ArgumentsOf<Shape>;
  return {
    ...description,
    get inputSchema() {
      return getInputSchema();
    },
    getModifiesProject: getModifiesProject && ((args) => getModifiesProject(check(args))),
    needsApproval: needsApproval && ((args) => needsApproval(check(args))),
    renderForEditor:
      renderForEditor && ((options) => renderForEditor({ ...options, args: check(options.args) })),
    launchFunction: async (context) => launchFunction({ ...context, args: check(context.args) }),
  };
}

/** One schema describes the arguments to agents, checks them, and types them for the functions of the tool. */
export const defineTool = <Shape extends z.ZodRawShape>(tool: ToolDefinition<Shape, Project>) => define(tool);

/** For a tool that also works while no project is open. */
export const defineProjectlessTool = <Shape extends z.ZodRawShape>(
  tool: ToolDefinition<Shape, Project | null>,
) => define(tool);

/** Whether this call can change the project. One with invalid arguments can't: it fails. */
export function doesCallModifyProject(tool: EditorFunction, args: unknown): boolean {
  try {
    return tool.getModifiesProject?.(args) ?? tool.modifiesProject;
  } catch {
    return tool.modifiesProject;
  }
}

/** Whether the chat asks the user before it runs this call. */
export function doesCallNeedApproval(tool: EditorFunction, args: unknown): boolean {
  if (doesCallModifyProject(tool, args)) return true;
  try {
    return !!tool.needsApproval?.(args);
  } catch {
    return false;
  }
}
