/*
 * Checks the form rules, the request values and the splitting of names for a registration. The
 * form cases start from a valid registration and change at most one field, then compare the
 * complete list of messages, so a second rule that reports the same mistake would fail them too.
 * The expected texts are the ones that the user reads, so rewording a rule means changing its case
 * here.
 */
import { Injector, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { form } from '@angular/forms/signals';
import { describe, expect, it } from 'vitest';
import {
  EMPTY_REGISTRATION,
  registerQuery,
  type Registration,
  registrationRules,
  splitName,
} from './registration';

const whole: Registration = {
  fullName: 'Ana Río',
  email: 'Ana@Kestrova.test',
  password: 'Secret',
  who: 'Coach',
  where: 'Kenya',
  agree: true,
};

/**
 * Builds a real signal form, which needs the injector because this runs outside an injection
 * context. The error summary of the root field includes the errors of the fields below it.
 */
function messages(change: Partial<Registration>): (string | undefined)[] {
  const injector = TestBed.inject(Injector);
  const fields = form(signal({ ...whole, ...change }), registrationRules, { injector });
  return fields()
    .errorSummary()
    .map(({ message }) => message);
}

describe('a registration', () => {
  // Empty values give just the "required" message: for the password '', the rule for the shortest
  // length stays silent. Both sides of a limit count: 'short' has 5 characters and fails, 'Secret'
  // in `whole` has 6 and passes.
  it.each<[Partial<Registration>, (string | undefined)[]]>([
    [{}, []],
    [{ fullName: '' }, ['Name is required']],
    [{ fullName: 'Al' }, ['Name must be longer than 2 characters']],
    [{ fullName: '王力' }, []],
    [{ fullName: '김' }, ['Name must be longer than 2 characters']],
    [{ fullName: 'a'.repeat(101) }, ['Name cant be longer than 100 characters']],
    [{ email: '' }, ['Email is required']],
    [{ fullName: ' A  ' }, ['Name must be longer than 2 characters']],
    [{ fullName: '   ' }, ['Name is required']],
    [{ email: 'ana@' }, ['Please enter a valid email address']],
    [{ email: 'ana@gmail' }, ['Please enter a valid email address']],
    [{ email: "Ana.o'hara+u12@club.football" }, []],
    [{ password: '' }, ['Password is required']],
    [{ password: 'short' }, ['Password must be longer than 5 characters']],
    [{ password: 'a'.repeat(101) }, ['Password cant be longer than 100 characters']],
    [{ who: '' }, ['Please select an option']],
    [{ where: '' }, ['Please select a country']],
    [{ agree: false }, ['Please agree to the terms']],
  ])('with %j shows the messages %j', (change, said) => {
    expect(messages(change)).toEqual(said);
  });

  it('is incomplete at first', () => {
    // One message for each of the six fields, as the format and length rules skip empty values.
    expect(messages(EMPTY_REGISTRATION)).toHaveLength(6);
  });

  it('is sent with every character, and the address in lower case', () => {
    const where = 'Saint Kitts &amp; Nevis';
    // The characters with a meaning in addresses and the entity in the country's name must come
    // through as they are.
    const query = registerQuery({ ...whole, password: 'A&b+c %#', where }, '1181');
    expect(query).toEqual({
      firstName: 'Ana',
      lastName: 'Río',
      email: 'ana@kestrova.test',
      password: 'A&b+c %#',
      groupId: 1186307,
      forwardPage: '',
      countryId: '1181',
      countryName: where,
      roleType: 'Coach',
    });
  });
});

// 'A B' has a space at index 1, but its three characters keep it whole. ' Ana Río' stays whole
// because its first space is at index 0.
it.each([
  ['Ana', 'Ana', ''],
  ['A B', 'A B', ''],
  [' Ana Río', ' Ana Río', ''],
  ['Ana María Río', 'Ana', 'María Río'],
])('splits "%s" into "%s" and "%s"', (fullName, firstName, lastName) => {
  expect(splitName(fullName)).toEqual({ firstName, lastName });
});
