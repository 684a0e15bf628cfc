/** A message of the JSON-RPC protocol, as far as the relay looks at it. */
export interface JsonRpcMessage {
  id?: string | number | null;
  method?: unknown;
  params?: { progressToken?: unknown; _meta?: { progressToken?: unknown } } | null;
}

export const isRequest = ({ id, method }: JsonRpcMessage): boolean =>
  typeof method === 'string' && id !== undefined && id !== null;

export const makeError = (id: JsonRpcMessage['id'], code: number, message: string) => ({
  jsonrpc: '2.0',
  id: id ?? null,
  error: { code, message },
});
