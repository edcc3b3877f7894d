/*
 * Turns a contact entry into what its form edits, and back into an entry. A phone number or email
 * address is edited as the value itself, while an address is JSON text in that value and is spread
 * over fields of its own. For the way back, storedFrom needs the entry that the draft was made
 * from, because it keeps whatever the form doesn't show.
 */
import { formOf, type KnownField } from '../../screens/form/formOf'
import { type Address, type ContactInfo, type ContactInfoSubType, parseAddress } from '../../screens/contacts/contacts'

/** The kinds that people see and change here. */
export type ContactType = 'Phone' | 'Email' | 'Address'

/** An address that can't be read was not written here: its text is all that is known. */
export const addressOf = ({ value }: Pick<ContactInfo, 'value'>): Address =>
  parseAddress(value) ?? { address1: value, address2: null, regionId: null, postalCode: null }

const textField = (title: string): KnownField => ({
  title,
  placeholder: title,
  inputType: 'InputText',
  maxLength: 255,
  isOptional: true,
})
/**
 * These keys also tell storedFrom which parts of a draft belong in the address. A part that is
 * missing here would not be taken from the draft.
 */
const addressFields = {
  address1: textField('Address 1'),
  address2: textField('Address 2'),
  city: textField('City'),
  regionId: { title: 'Country/Region', inputType: 'InputLocation', isOptional: true },
  postalCode: textField('Postal Code'),
}
const valueFields: Record<ContactType, Record<string, KnownField>> = {
  Phone: { value: { ...textField('Phone Number'), inputSubType: 'tel' } },
  Email: { value: { ...textField('Email Address'), inputSubType: 'email' } },
  Address: addressFields,
}

export function contactForm(type: ContactType, subTypes: ContactInfoSubType[]) {
  const contactInfoSubTypeId = {
    title: 'Type',
    placeholder: 'Type',
    inputType: 'InputDropDown',
    data: subTypes,
    valueName: 'contactInfoSubTypeId',
    displayValueName: 'name',
    clearable: false,
    isOptional: true,
  }
  const fields = { contactInfoSubTypeId, name: textField('Name'), ...valueFields[type] }
  return formOf('contact-info', fields, 'contactInfoId')
}

/** What the form edits: the parts of an address are fields of their own. */
export const draftOf = (contact: ContactInfo, type: ContactType) => ({
  ...contact,
  ...(type === 'Address' && addressOf(contact)),
})
type ContactDraft = ReturnType<typeof draftOf>

/** The entry as it is stored. */
export function storedFrom(contact: ContactInfo, draft: ContactDraft, type: ContactType): ContactInfo {
  const { contactInfoSubTypeId, name, value } = draft
  // A copy, so the given entry stays as it is if the result is never stored.
  const stored = { ...contact, contactInfoSubTypeId, name, value }
  // The nested record could still be that of the former type once another id has been chosen.
  delete stored.contactInfoSubType
  if (type !== 'Address') return stored

  // An emptied part that is null passes and replaces the stored one, while undefined is dropped
  // and leaves it alone.
  const parts = Object.entries(draft).filter(([part, typed]) => part in addressFields && typed !== undefined)
  // Typed parts go over the stored ones: {"county":"Lake","city":"A"} with the city B becomes
  // {"county":"Lake","city":"B"}, though no field shows the county.
  return { ...stored, value: JSON.stringify({ ...addressOf(contact), ...Object.fromEntries(parts) }) }
}
