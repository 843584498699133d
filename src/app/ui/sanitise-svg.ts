import createPurifier from 'dompurify';
import { pictureFile } from '../core/http/own-addresses';

/*
 * Sanitises drawings made by other people. Only the tags and attributes listed here are kept.
 * Everything else is removed: scripts, links, frames, style sheets, animations that could write an
 * address later, and whatever browsers may add in future.
 */

const TAGS =
  'svg g defs symbol use path rect circle ellipse line polyline polygon text tspan textPath image title desc linearGradient radialGradient stop clipPath marker';
/** Attributes that `style` may set as well. */
const LOOKS =
  'alignment-baseline clip-path clip-rule color display dominant-baseline fill fill-opacity fill-rule font-family font-size font-style font-weight letter-spacing marker-end marker-mid marker-start opacity paint-order stop-color stop-opacity stroke stroke-dasharray stroke-dashoffset stroke-linecap stroke-linejoin stroke-miterlimit stroke-opacity stroke-width text-anchor vector-effect visibility word-spacing';
const ATTRIBUTES =
  'id viewBox preserveAspectRatio transform x y x1 y1 x2 y2 dx dy cx cy r rx ry fx fy width height d points pathLength offset rotate startOffset textLength lengthAdjust href xlink:href gradientUnits gradientTransform spreadMethod clipPathUnits markerWidth markerHeight markerUnits orient refX refY';

const looks = new Set(LOOKS.split(' '));
const PICTURE = /^data:image\/(?:png|jpeg|gif|webp|svg\+xml)[;,]/i;

/**
 * Allowed values with brackets: colours, and parts of the drawing itself. Others may load
 * something.
 */
const HARMLESS = /(?:url\(\s*["']?#|rgba?\(|hsla?\()/gi;

/**
 * Event handlers. They are removed first, because the page's security policy reports them as soon
 * as they are parsed.
 */
const HANDLERS = /\son\w+\s*=\s*(?:"[^"]*"|'[^']*')/gi;

const purifier = createPurifier(window);
purifier.addHook('beforeSanitizeAttributes', (element) => {
  const { style } = element as SVGElement;
  for (const name of style ?? []) {
    if (looks.has(name)) element.setAttribute(name, style.getPropertyValue(name));
  }
});
purifier.addHook('uponSanitizeAttribute', (_, attribute) => {
  const unknown = attribute.attrValue.replace(HARMLESS, '');
  if (looks.has(attribute.attrName) && /[(\\]/.test(unknown)) attribute.keepAttr = false;
});

/**
 * Returns the first drawing in a file, safe to be put into the page. Its pictures must be embedded
 * or on the given hosts; addresses without a host are on the first of them.
 */
export function sanitiseSvg(markup: string, hosts: readonly string[]): SVGSVGElement | undefined {
  const clean = purifier.sanitize(markup.replace(HANDLERS, ''), {
    ALLOWED_TAGS: TAGS.split(' '),
    ALLOWED_ATTR: [...looks, ...ATTRIBUTES.split(' ')],
    ALLOW_ARIA_ATTR: false,
    ALLOW_DATA_ATTR: false,
    // The code that shows the drawing keeps its ids apart from the page's.
    SANITIZE_DOM: false,
    RETURN_DOM_FRAGMENT: true,
  });
  const drawing = clean?.querySelector('svg');
  if (!drawing) return undefined;
  for (const element of drawing.querySelectorAll('*')) keepReference(element, hosts);
  endChains(drawing);
  return drawing;
}

function keepReference(element: Element, hosts: readonly string[]): void {
  const address = element.getAttribute('href') ?? element.getAttribute('xlink:href');
  element.removeAttribute('href');
  element.removeAttribute('xlink:href');
  if (!address) return;
  const picture = () => (PICTURE.test(address) ? address : pictureFile(address, hosts));
  const kept = element.localName === 'image' ? picture() : ownPart(address);
  // eslint-disable-next-line kestrova/addresses -- judged above, for these hosts
  if (kept) element.setAttribute('href', kept);
}

const ownPart = (address: string) => (address.startsWith('#') ? address : undefined);

/** Removes copies of copies: a few lines of them can block a browser forever. */
function endChains(drawing: SVGSVGElement): void {
  for (const inner of drawing.querySelectorAll('clipPath *, marker *')) {
    if (inner.localName === 'use') inner.remove();
    for (const name of ['clip-path', 'marker-start', 'marker-mid', 'marker-end']) {
      inner.removeAttribute(name);
    }
  }
  for (const copy of drawing.querySelectorAll('use')) {
    const id = copy.getAttribute('href')?.slice(1);
    const original = [...drawing.querySelectorAll('[id]')].find((element) => element.id === id);
    if (original?.matches('use, :has(use)')) copy.remove();
  }
}
