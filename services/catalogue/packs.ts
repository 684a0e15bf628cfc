/** Where the pages of the app have the starter templates. */
export const templatesFolder = 'app/www/templates';
/** What their 3D models look like: `node scripts/photographModels.mjs` takes the pictures. */
export const modelPicturesFolder = 'services/catalogue/modelPictures';

/** Who made all that is in the templates. */
export const author = 'Kelvaro';
export const license = 'CC0 (public domain)';

/** A pack of assets, made of the objects of a starter template. */
export interface PackSource {
  slug: string;
  name: string;
  viewpoint: 'side view' | 'top-down';
  /** The id of the product, for packs that must be bought. */
  id?: string;
}

export const packs: readonly PackSource[] = [
  { slug: 'cloud-hopper', name: 'Cloud Hopper', viewpoint: 'side view' },
  { slug: 'blank-2d', name: 'Space Shooter', viewpoint: 'top-down' },
  { slug: 'airfield-drift', name: 'Airfield Drift', viewpoint: 'top-down' },
  { slug: 'rooftop-robots', name: 'Rooftop Robots', viewpoint: 'top-down' },
  {
    slug: 'meteor-watch',
    name: 'Meteor Watch',
    viewpoint: 'top-down',
    id: '5f1e4a52-6f0d-4b53-9a86-0d2c7a1e9b01',
  },
];
