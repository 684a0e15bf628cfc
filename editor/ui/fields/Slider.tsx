import MuiSlider, { type SliderProps as MuiSliderProps } from '@mui/material/Slider';

interface SliderProps
  extends Pick<
    MuiSliderProps,
    'min' | 'max' | 'step' | 'marks' | 'scale' | 'valueLabelDisplay' | 'valueLabelFormat' | 'aria-label'
  > {
  value: number;
  onChange: (value: number) => void;
}

export const Slider = ({ onChange, ...sliderProps }: SliderProps) => (
  <MuiSlider
    color="secondary"
    track={false}
    {...sliderProps}
    onChange={(_event, value) => onChange(value)}
    sx={{ '& .MuiSlider-valueLabel': { color: 'secondary.contrastText', backgroundColor: 'secondary.main' } }}
  />
);
