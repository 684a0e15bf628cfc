import type { CDPSession } from 'playwright-core';

interface HeapSnapshot {
  snapshot: { meta: { node_fields: string[]; node_types: [string[]] } };
  nodes: number[];
}

/** Compiled code is counted apart: it grows while V8 optimizes functions that run often, which is no leak. */
export async function measureHeap(session: CDPSession): Promise<Record<string, number>> {
  const chunks: string[] = [];
  const addChunk = ({ chunk }: { chunk: string }) => chunks.push(chunk);
  session.on('HeapProfiler.addHeapSnapshotChunk', addChunk);
  await session.send('HeapProfiler.collectGarbage');
  await session.send('HeapProfiler.takeHeapSnapshot');
  session.off('HeapProfiler.addHeapSnapshotChunk', addChunk);

  const { snapshot, nodes }: HeapSnapshot = JSON.parse(chunks.join(''));
  const { node_fields: fields, node_types: types } = snapshot.meta;
  const sizes = { data: 0, native: 0, code: 0 };
  for (let node = 0; node < nodes.length; node += fields.length) {
    const type = types[0][nodes[node + fields.indexOf('type')]!];
    sizes[type === 'code' || type === 'native' ? type : 'data'] += nodes[node + fields.indexOf('self_size')]!;
  }
  return Object.fromEntries(
    Object.entries(sizes).map(([name, size]) => [`${name} (MB)`, +(size / 1e6).toFixed(2)]),
  );
}
