/*
 * Checks that an icon refers to its drawing in the shared file, and that a name without a drawing
 * gets the default one.
 */
import { TestBed } from '@angular/core/testing';
import { IconComponent } from './icon.component';

it.each([
  { name: 'fas-star', label: 'Favourite', drawing: 'fas-star', hidden: null },
  { name: 'ico-Ice-Hockey', label: '', drawing: 'ico-Ice-Hockey', hidden: 'true' },
  { name: 'ico-Kabaddi', label: '', drawing: 'ico-default', hidden: 'true' },
] as const)('draws $name as $drawing', async ({ name, label, drawing, hidden }) => {
  const fixture = TestBed.createComponent(IconComponent);
  fixture.componentRef.setInput('name', name);
  fixture.componentRef.setInput('label', label);
  await fixture.whenStable();
  const icon = fixture.nativeElement as HTMLElement;
  expect(icon.querySelector('use')?.getAttribute('href')).toBe(`assets/icon/icons.svg#${drawing}`);
  // An icon with a label is announced by it; one with an empty label is hidden from screen readers
  // and has no aria-label at all.
  expect(icon.getAttribute('aria-hidden')).toBe(hidden);
  expect(icon.getAttribute('aria-label')).toBe(label || null);
});
