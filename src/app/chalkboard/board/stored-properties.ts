import { config, FabricObject } from 'fabric/es';

/** What objects carry into the stored drawing besides the library's own properties. */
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

// The library's four digits would shift a drawing a little each time it is saved.
config.configure({ NUM_FRACTION_DIGITS: 12 });
FabricObject.customProperties = STORED_PROPERTIES;
