/*
 * Defines the values of the registration form, the rules that check them and the request values
 * made from them. The form keeps the country by name, so its id has to come from the caller.
 * Building the request checks nothing again: an incomplete registration would be turned into
 * values just the same, so the rules have to pass first.
 */
import {
  maxLength,
  minLength,
  pattern,
  required,
  type SchemaPathTree,
} from '@angular/forms/signals';
import type { Values } from '../../core/http/query';
import { EMAIL_PATTERN } from '../email-pattern';
import { nameRules } from '../person-name';
import { GROUP_ID } from '../social/social-identity';

export interface Registration {
  fullName: string;
  email: string;
  password: string;
  who: string;
  /** The chosen country's name. */
  where: string;
  agree: boolean;
}

export const EMPTY_REGISTRATION: Registration = {
  fullName: '',
  email: '',
  password: '',
  who: '',
  where: '',
  agree: false,
};

/** The rules for a registration, with the messages for the user. */
export function registrationRules(fields: SchemaPathTree<Registration>): void {
  nameRules(fields.fullName);
  required(fields.email, { message: 'Email is required' });
  // Skips an empty address, so the user sees one message and not two.
  pattern(fields.email, EMAIL_PATTERN, { message: 'Please enter a valid email address' });
  required(fields.password, { message: 'Password is required' });
  maxLength(fields.password, 100, { message: 'Password cant be longer than 100 characters' });
  // The text says "longer than 5", which is the same limit as a minimum of 6.
  minLength(fields.password, 6, { message: 'Password must be longer than 5 characters' });
  required(fields.who, { message: 'Please select an option' });
  required(fields.where, { message: 'Please select a country' });
  // `required` takes false for a missing value, so the box has to be ticked.
  required(fields.agree, { message: 'Please agree to the terms' });
}

/**
 * Splits a name at its first space. A name of up to three characters or with a space at its start
 * stays whole.
 */
export function splitName(fullName: string): { firstName: string; lastName: string } {
  const space = fullName.indexOf(' ');
  // `space < 1` covers both -1 for no space and 0 for a space at the start.
  if (fullName.length <= 3 || space < 1) return { firstName: fullName, lastName: '' };
  // 'Ana María Río' has its first space at 3 and gives 'Ana' and 'María Río'. Further spaces stay
  // in the last name.
  return { firstName: fullName.slice(0, space), lastName: fullName.slice(space + 1) };
}

/**
 * Trims the name before the split, because a space at its start would keep it whole. The password
 * goes out exactly as typed.
 */
export function registerQuery(registration: Registration, countryId: string): Values {
  return {
    ...splitName(registration.fullName.trim()),
    email: registration.email.toLowerCase(),
    password: registration.password,
    groupId: GROUP_ID,
    forwardPage: '',
    countryId,
    countryName: registration.where,
    roleType: registration.who,
  };
}
