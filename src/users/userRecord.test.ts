/*
 * Checks the user form's path from server record to saved body, and the rule for reset passwords.
 * The cases share one valid new company user and one context, and change only what they are about.
 * Nothing is mocked, as the functions under test work on plain values.
 */
import { isValidResetPassword } from './passwordRules';
import { buildUserPayload, createInitialState, userFromRecord, validateUserForm } from './userRecord';

const configuration = { login_user: { user_type: '1', sys_id: '88' } };
const context = { isEdit: false, companies: [], configuration };
/**
 * Passes every check for a new company user, so a message in the table below comes from the change
 * made in that row.
 */
const complete = {
  ...createInitialState(),
  user_type: '1',
  user_name: '3471234',
  area_code: '39',
  real_name: 'Anna',
  role_id: '2',
  user_password: 'abc 123',
  user_password_confirm: 'abc 123',
};

// The supplier rows blank the name and role as well: the supplier branch answers before those are
// looked at, so only `comp_id` decides.
test.each([
  [{}, ''],
  [{ user_type: '' }, 'Please select user type'],
  [{ user_name: '347123' }, 'Please enter valid phone'],
  [{ user_name: '+3471234' }, 'Please enter valid phone'],
  [{ area_code: '' }, 'Please enter area code'],
  [{ real_name: '' }, 'Please enter name'],
  [{ role_id: '' }, 'Please select role'],
  [{ user_password: 'abc_123' }, 'Please enter password'],
  [{ user_password: `${'a1'.repeat(10)}b` }, 'Please enter password'],
  [{ user_password_confirm: 'abc 124' }, 'Password not same'],
  [{ user_type: '6', real_name: '', role_id: '' }, 'Please select supplier'],
  [{ user_type: '6', real_name: '', command: { comp_id: '3' } }, ''],
])('%j is answered with "%s"', (change, message) => {
  expect(validateUserForm({ ...complete, ...change }, context)).toBe(message);
});

test('companies are asked for only where there are several and the signed-in user works for the company', () => {
  const several = { ...configuration, show_many_basic: '1' };
  expect(validateUserForm(complete, { ...context, configuration: several })).toBe('Please select company');
  // The setting still says several, but a signed-in supplier can't choose, so the empty list of
  // companies is accepted.
  const supplier = { ...several, login_user: { user_type: '6' } };
  expect(validateUserForm(complete, { ...context, configuration: supplier })).toBe('');
});

test('an edited user goes back as the server gave it', () => {
  const record = {
    id: '5',
    lock_version: '7',
    user_type: '1',
    login_rule: {
      weekly_allowed_date: [1, '1', 3],
      weekly_limit: { 0: { week: 1, date: 2 }, 1: 'broken' },
    },
    doc_rights_owner: 1,
    doc_viewable_days: 0,
    doc_editable_days: '30',
    user_basics: [{ basic_id: 2, basic_name: 'Aurora' }],
  };
  // The weekdays 1, "1" and 3 become "1" and "3", the limits keyed 0 and 1 become an array, and
  // the text "broken" becomes a blank row.
  const { user, companies } = userFromRecord(record);
  const payload = buildUserPayload(user, { isEdit: true, companies, configuration });
  expect(payload).toMatchObject({
    id: '5',
    lock_version: '7',
    basic_ids: ['2'],
    login_rule: {
      weekly_allowed_date: ['1', '3'],
      weekly_limit: [
        { week: '1', day: '2' },
        { week: '', day: '' },
      ],
    },
    doc_rights_owner: '1',
    doc_rights_owner_sale: '0',
    doc_viewable_days: '',
    doc_editable_days: '30',
  });
  // An edit sends no password fields at all, not even blank ones.
  expect(payload).not.toHaveProperty('user_password');
});

test('a supplier account carries its binding and nothing of a company user', () => {
  // Some servers send the type as a number.
  const { user_type } = userFromRecord({ user_type: 6 }).user;
  // The binding's id "9" must come out blank below, because the context is that of a new account.
  const supplier = { ...complete, user_type, command: { id: '9', comp_id: '3', value: 'Tessitura' } };
  // `toEqual` ignores keys that are undefined but fails on extra ones with a value, so "Anna" or
  // the role slipping into the body would be noticed.
  expect(buildUserPayload(supplier, context)).toEqual({
    id: undefined,
    lock_version: undefined,
    user_type: '6',
    user_name: '3471234',
    area_code: '39',
    comments: '',
    command: { id: '', comp_id: '3', value: 'Tessitura', sys_id: '88' },
  });
});

// Letters alone or digits alone fail, "ab12!" fails with 5 characters, and the last one with 22.
test.each([
  ['abc123', true],
  ['abc!!!', true],
  ['abcdef', false],
  ['123456', false],
  ['ab12!', false],
  ['a1'.repeat(11), false],
])('the reset password %s: %s', (password, isValid) => {
  expect(isValidResetPassword(password)).toBe(isValid);
});
