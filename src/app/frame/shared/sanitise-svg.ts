import createPurifier from 'dompurify';

/*
 * Drawings from files that users make: they may draw and do nothing else. What is not named here
 * goes: scripts, links, frames, style sheets, and animations that could change an address later.
 */
const SHAPES =
  'svg g defs symbol use path rect circle ellipse line polyline polygon text tspan image marker clipPath mask pattern linearGradient radialGradient stop title desc';

/** Looks, which files also write as a style. */
const PRESENTATION =
  'clip-path clip-rule color display dominant-baseline fill fill-opacity fill-rule font-family font-size font-style font-weight letter-spacing marker-end marker-mid marker-start mask opacity paint-order stop-color stop-opacity stroke stroke-dasharray stroke-dashoffset stroke-linecap stroke-linejoin stroke-miterlimit stroke-opacity stroke-width text-anchor visibility word-spacing'.split(
    ' ',
  );
const PLACES =
  'id class href xlink:href viewBox preserveAspectRatio transform x y x1 y1 x2 y2 cx cy dx dy r rx ry fx fy d points width height offset rotate gradientTransform gradientUnits spreadMethod patternUnits patternContentUnits patternTransform clipPathUnits maskUnits maskContentUnits markerHeight markerUnits markerWidth orient refX refY'.split(
    ' ',
  );

const PICTURE = /^data:image\/(?:png|jpe?g|gif|webp|svg\+xml)[;,]/i;
/** A picture file on the server that the drawing comes from; an action there would have a query. */
const PICTURE_FILE = /^\/(?!\/)[\w./%-]+\.(?:png|jpe?g|gif|webp|svg)$/i;
const OUTSIDE = /url\(\s*["']?(?!#)/i;

const purifier = createPurifier(window);

purifier.addHook('uponSanitizeElement', (node) => {
  const style = node instanceof Element && 'style' in node && (node.style as CSSStyleDeclaration);
  if (!style) return;
  for (const name of PRESENTATION) {
    const value = style.getPropertyValue(name);
    if (value) (node as Element).setAttribute(name, value);
  }
});

purifier.addHook('uponSanitizeAttribute', (node, attribute) => {
  const { attrName, attrValue } = attribute;
  const value = attrValue.trim();
  if (attrName === 'href' || attrName === 'xlink:href') {
    const isPicture =
      node.localName === 'image' && (PICTURE.test(value) || PICTURE_FILE.test(value));
    attribute.keepAttr = isPicture || value.startsWith('#');
  } else if (OUTSIDE.test(value)) {
    attribute.keepAttr = false;
  }
});

/** The drawing alone, as elements that are ready to be put into a page. */
export function sanitiseSvg(markup: string): SVGSVGElement | undefined {
  const clean = purifier.sanitize(markup, {
    ALLOWED_TAGS: SHAPES.split(' '),
    ALLOWED_ATTR: [...PLACES, ...PRESENTATION],
    ALLOW_ARIA_ATTR: false,
    ALLOW_DATA_ATTR: false,
    // The ids are kept apart from the page's own by whoever shows the drawing.
    SANITIZE_DOM: false,
    RETURN_DOM_FRAGMENT: true,
  });
  return clean?.querySelector('svg') ?? undefined;
}
