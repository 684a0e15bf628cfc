/** The decoder of compressed 3D meshes: files that 3D model loaders fetch from here when a model needs them. */
export const dracoDecoderPath = './external/draco/gltf/';

export interface DracoDecoderFiles {
  dracoWasmWrapperJs: ArrayBuffer;
  dracoDecoderWasm: ArrayBuffer;
}

async function readDecoderFile(fileName: string): Promise<ArrayBuffer> {
  const response = await fetch(dracoDecoderPath + fileName);
  if (!response.ok)
    throw new Error(`Can't read the Draco decoder file "${fileName}" (HTTP error ${response.status}).`);
  return response.arrayBuffer();
}

/** The decoder as bytes, for workers that can't fetch from the page's folder. */
export async function loadDracoDecoderFiles(): Promise<DracoDecoderFiles> {
  const [dracoWasmWrapperJs, dracoDecoderWasm] = await Promise.all([
    readDecoderFile('draco_wasm_wrapper.js'),
    readDecoderFile('draco_decoder.wasm'),
  ]);
  return { dracoWasmWrapperJs, dracoDecoderWasm };
}
