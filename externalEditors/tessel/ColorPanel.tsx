import { HexAlphaColorPicker, HexColorInput } from 'react-colorful';
import { swatches } from './colors';

export function ColorPanel({ color, onChange }: { color: string; onChange: (color: string) => void }) {
  return (
    <section className="colors" aria-label="Colour">
      <HexAlphaColorPicker color={color} onChange={onChange} />
      <HexColorInput color={color} onChange={onChange} prefixed alpha aria-label="Colour as text" />
      <div className="swatches">
        {swatches.map((swatch) => (
          <button
            key={swatch}
            type="button"
            title={swatch}
            aria-label={swatch}
            aria-pressed={swatch === color}
            style={{ background: swatch }}
            onClick={() => onChange(swatch)}
          />
        ))}
      </div>
    </section>
  );
}
