/*
 * Registers a screen pass that applies one tone mapping curve, chosen by an integer uniform whose
 * shader branches are generated from the list of modes.
 */
import { registerEffect3D, ShaderPass } from '@runtime/three';

const modes = ['Neutral', 'ACESFilmic', 'AgX', 'Reinhard', 'Cineon'];
/** The curves are those of the 3D renderer. */
const change = modes
  .map((mode, index) => `if (mode == ${index}) color.rgb = ${mode}ToneMapping(color.rgb);`)
  .join(' else ');

registerEffect3D('Scene3D::ToneMapping', () => {
  const functions = 'uniform int mode;\n#include <tonemapping_pars_fragment>';
  const pass = new ShaderPass({ mode: 0, toneMappingExposure: 1 }, change, functions);
  return {
    pass,
    apply({ numbers, texts }) {
      // A missing or unknown mode gives -1, which the clamp turns into 0: Neutral.
      pass.set('mode', Math.max(0, modes.indexOf(texts['mode'] ?? '')));
      pass.set('toneMappingExposure', numbers['exposure'] ?? 1);
    },
    remove: () => pass.dispose(),
  };
});
