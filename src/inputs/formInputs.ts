import type { Component } from 'vue'
import InputAllowedCharacter from './InputAllowedCharacter.vue'
import InputAnnualDueType from './InputAnnualDueType.vue'
import InputAssetPart from './InputAssetPart.vue'
import InputBarcode from './InputBarcode.vue'
import InputBoolean from './InputBoolean.vue'
import InputBooleanDict from './InputBooleanDict.vue'
import InputButtonGroup from './InputButtonGroup.vue'
import InputComplaints from './InputComplaints.vue'
import InputCurrency from './InputCurrency.vue'
import InputCustomSpecDropDown from './InputCustomSpecDropDown.vue'
import InputDate from './InputDate.vue'
import InputDateTime from './InputDateTime.vue'
import InputDropDown from './InputDropDown.vue'
import InputHoursMinutes from './InputHoursMinutes.vue'
import InputLabel from './InputLabel.vue'
import InputLocation from './InputLocation.vue'
import InputMeasure from './InputMeasure.vue'
import InputMonth from './InputMonth.vue'
import InputMultiSelect from './InputMultiSelect.vue'
import InputNineDigit from './InputNineDigit.vue'
import InputNineDigitOptional from './InputNineDigitOptional.vue'
import InputNumber from './InputNumber.vue'
import InputPersonnel from './InputPersonnel.vue'
import InputPhoto from './InputPhoto.vue'
import InputPriority from './InputPriority.vue'
import InputRadioGroup from './InputRadioGroup.vue'
import InputStandardRepairPart from './InputStandardRepairPart.vue'
import InputState from './InputState.vue'
import InputString from './InputString.vue'
import InputText from './InputText.vue'
import InputTime from './InputTime.vue'
import InputYear from './InputYear.vue'
import InputYearPlusOne from './InputYearPlusOne.vue'

/** The controls that a form can show, by the name that schemas use. They come as one chunk: one by one, forms would jump. */
export const formInputs: Record<string, Component> = {
  InputAllowedCharacter,
  InputAnnualDueType,
  InputAssetPart,
  InputBarcode,
  InputBoolean,
  InputBooleanDict,
  InputButtonGroup,
  InputComplaints,
  InputCurrency,
  InputCustomSpecDropDown,
  InputDate,
  InputDateTime,
  InputDropDown,
  InputHoursMinutes,
  InputLabel,
  InputLocation,
  InputMeasure,
  InputMonth,
  InputMultiSelect,
  InputNineDigit,
  InputNineDigitOptional,
  InputNumber,
  InputPersonnel,
  InputPhoto,
  InputPriority,
  InputRadioGroup,
  InputStandardRepairPart,
  InputState,
  InputString,
  InputText,
  InputTime,
  InputYear,
  InputYearPlusOne,
}
