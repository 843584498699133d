import { config, FabricObject } from 'fabric/es';

/** Properties that are stored with each object, in addition to Fabric's own. */
export const STORED_PROPERTIES = [
  'isCrop',
  'selectable',
  'endCap',
  'lineType',
  'svgOptions',
  'id',
  'lockRotation',
  'controlPoints',
  'strokeType',
  'imageType',
  'svgUid',
  '_controlsVisibility',
];

// With Fabric's default of four digits, a drawing would shift a little at each save.
config.configure({ NUM_FRACTION_DIGITS: 12 });
FabricObject.customProperties = STORED_PROPERTIES;
